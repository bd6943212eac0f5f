/*
 * Turns XML texts into templates and checks the resulting objects or the exact error messages. The
 * first test covers attributes, component fields and references, the others the parts that a
 * template can pull in with <use> and fill with ${...} values. A template is inspected either
 * directly through Root or through a copy made by Instantiate. Mistakes arrive as one ContentError
 * whose text names file and line.
 */
#include "engine/assets/template_reader.h"

#include <gtest/gtest.h>

#include "engine/drawing/rendering.h"
#include "engine/fields.h"
#include "engine/ui.h"
#include "engine/world.h"

namespace engine {
namespace {

class Shop : public Component {
 public:
  // The names given here are the attributes that <Shop> accepts in XML. A Ref is written as a path
  // to a child, a list of them with semicolons between.
  void Fields(engine::Fields& f) override {
    f("title", title);
    f("rows", rows);
    f("price", price);
  }
  Ref<Text> title;
  std::vector<Ref<Object>> rows;
  float price = 1;
};
// Makes the component known by its name, so that the reader can create it for a <Shop> element.
ENGINE_COMPONENT(Shop);

TEST(ReadTemplate, BuildsTheTreeWithItsReferences) {
  // The Shop element names Head/Title and List/A before those elements appear, so paths can only
  // be resolved once the whole tree is there.
  const auto shop = ReadTemplate(R"(
      <panel name="Shop" layer="UI" tag="Page">
        <Shop title="Head/Title" rows="List/A; List/B" price="2.5"/>
        <panel name="Head"><text name="Title" text="a&#10;b" font-size="48"/></panel>
        <node name="List" active="false" pos="1,2,3" scale="2"><node name="A"/><node name="B"/></node>
      </panel>)",
                                 "shop.xml");
  const Ref<Object> copy = Instantiate(shop->Root());
  const Ref<Shop> page = copy->Get<Shop>();
  EXPECT_EQ(copy->Name(), "Shop(Clone)");
  EXPECT_EQ(copy->Tag(), "Page");
  EXPECT_EQ(page->price, 2.5f);
  // The reference was resolved in the template, but must lead to the child of the copy.
  EXPECT_EQ(page->title->object(), copy->Find("Head/Title"));
  EXPECT_EQ(page->title->GetText(), "a\nb");
  EXPECT_EQ(page->title->FontSize(), 48);
  ASSERT_EQ(page->rows.size(), 2u);
  EXPECT_EQ(page->rows[1], copy->Find("List/B"));
  // B itself isn't switched off; it is hidden because its parent List is.
  EXPECT_FALSE(page->rows[1]->ActiveInScene());
  EXPECT_EQ(copy->Find("List")->LocalPosition(), Vec3(1, 2, 3));
}

TEST(ReadTemplate, PartsThatMultiplyEndBeforeTheMemoryDoes) {
  // Ten uses on each of nine levels would make 10^9 objects. The second form also doubles the text
  // on each level, from 4 characters to 4 * 2^9 = 2048 at the bottom.
  for (const std::string use : {"<use template='%'/>", "<use template='%' text='${text=long}${text=long}'/>"}) {
    SCOPED_TRACE(use);
    std::vector<ContentFile> parts{{"9.xml", "<text text='${text=}'/>"}};
    for (int i = 0; i < 9; ++i) {
      std::string ten = "<node>";
      // Each round fills a fresh copy of the pattern with the number of the next part; the last
      // one leads to 9.xml, which uses nothing further.
      for (int k = 0; k < 10; ++k) ten += std::string(use).replace(use.find('%'), 1, std::to_string(i + 1));
      parts.push_back({std::to_string(i) + ".xml", ten + "</node>"});
    }
    try {
      ReadTemplate("<use template='0'/>", "t.xml", parts);
      ADD_FAILURE();
    } catch (const ContentError& error) {
      EXPECT_NE(std::string(error.what()).find("the template becomes too large"), std::string::npos) << error.what();
    }
  }
}

TEST(ReadTemplate, FillsPartsIn) {
  // ${text} has to be given by whoever uses the part, while ${size=260,96} falls back to the value
  // after the equals sign.
  const std::vector<ContentFile> parts = {
      {"parts/btn.xml", R"(<button name="Button" size="${size=260,96}"><text name="Text" text="${text}"/></button>)"},
      {"parts/ok.xml", R"(<use template="btn" name="Ok" text="${text=OK}"/>)"},
  };
  // Parts are found by file name without folder or ending, in upper or lower case: "Btn" is
  // parts/btn.xml. What stands inside <use> is added to the part's root, a component as well as a
  // child.
  const auto box = ReadTemplate(R"(<panel>
        <use template="Btn" text="Yes" at="0,-20"><FadeGroup alpha="0.5"/><image name="Dot"/></use>
        <use template="ok" size="100,50"/>
      </panel>)",
                                "templates/Box.xml", parts);
  const Ref<Object> root = box->Root();
  // The template's name comes from its path, templates/Box.xml.
  EXPECT_EQ(box->Name(), "Box");
  EXPECT_EQ(root->Find("Button/Text")->Get<Text>()->GetText(), "Yes");
  EXPECT_EQ(root->Find("Button")->Get<Rect>()->Size(), Vec2(260, 96));
  EXPECT_EQ(root->Find("Button")->Get<FadeGroup>()->Alpha(), 0.5f);
  EXPECT_TRUE(root->Find("Button/Dot"));
  EXPECT_EQ(root->Find("Ok/Text")->Get<Text>()->GetText(), "OK");
  // ok.xml doesn't mention a size, yet the one given to it reaches the button it is made of.
  EXPECT_EQ(root->Find("Ok")->Get<Rect>()->Size(), Vec2(100, 50));
}

TEST(ReadTemplate, NamesEveryMistakeWithItsLine) {
  const std::vector<ContentFile> parts = {{"parts/self.xml", "<node>\n<use template='self'/></node>"},
                                          {"parts/hole.xml", "<text text='${words}'/>"},
                                          {"parts/sized.xml", "<panel size='${extent=9,9}'/>"}};
  struct Case {
    const char* xml;
    const char* message;
  };
  // A value missing for a part, or a wrong one, is reported at the <use> that should have given
  // it, but a part that uses itself is reported in its own file. The last case holds two mistakes,
  // and both must be in the message, one to a line.
  for (const Case& c : {
           Case{"<node>\n<nod/></node>", "t.xml:2: there is no kind of object called <nod>"},
           Case{"<node>\n\n<Shopp/></node>", "t.xml:3: there is no component Shopp"},
           Case{"<node><Shop cost='1'/></node>", "t.xml:1: Shop has no field 'cost'"},
           Case{"<node><Shop price='1,5'/></node>", "t.xml:1: price: '1,5' is no number"},
           Case{"<node>\n<Shop title='Head'/></node>", "t.xml:2: title: t has no child 'Head'"},
           Case{"<node><Shop title='A'/><node name='A'/></node>", "t.xml:1: title: 'A' has no Text"},
           Case{"<node colour='red'/>", "t.xml:1: <node> has no attribute 'colour'"},
           Case{"<node active='no'/>", "t.xml:1: active: 'no' is neither true nor false"},
           Case{"<text pos='1,2,3'/>", "t.xml:1: pos: objects of the interface are placed by 'at' and 'z'"},
           Case{"<node layer='Moon'/>", "t.xml:1: layer: no layer is called 'Moon'"},
           Case{"<node>hello</node>", "t.xml:1: texts go into attributes: 'hello'"},
           Case{"<node><use template='gone'/></node>", "t.xml:1: there is no template 'gone'"},
           Case{"<node><use template='self'/></node>", "parts/self.xml:2: 'self' uses itself"},
           Case{"<node>\n<use template='hole'/></node>", "t.xml:2: nothing is given for ${words}"},
           Case{"<node>\n<use template='sized' extent='wide'/></node>", "t.xml:2: size: 'wide' is no number"},
           Case{"<node>\n<use template='sized' sprite='x'/></node>", "t.xml:2: <panel> has no attribute 'sprite'"},
           Case{"<node>\n<node></nodes>", "t.xml:2: Start-end tags mismatch"},
           Case{"<node a='1'>\n<nod/></node>",
                "t.xml:1: <node> has no attribute 'a'\nt.xml:2: there is no kind of object called <nod>"},
       }) {
    SCOPED_TRACE(c.xml);
    try {
      ReadTemplate(c.xml, "t.xml", parts);
      ADD_FAILURE() << "no mistake found";
    } catch (const ContentError& error) {
      // The whole text is compared, so a change of wording in the reader has to be made here too.
      EXPECT_STREQ(error.what(), c.message);
    }
  }
  std::string deep;
  // Nesting this deep would use up the stack of a reader that calls itself for each level without
  // a limit. It has to end in a ContentError instead.
  for (int i = 0; i < 100000; ++i) deep += "<node>";
  for (int i = 0; i < 100000; ++i) deep += "</node>";
  EXPECT_THROW(ReadTemplate(deep, "deep.xml"), ContentError);
}

}  // namespace
}  // namespace engine
