#include "spare/store_plane_page.h"

#include <gtest/gtest.h>

#include "engine/assets/template_reader.h"
#include "engine/engine.h"

TEST(StorePlanePage, HasSixPlacesAndCloses) {
  engine::Engine::Start({});
  const auto original = engine::ReadTemplate(R"(
      <panel name="Page"><StorePlanePage closeButton="Close" goodsParent="Goods"/>
        <button name="Close"/><panel name="Goods"/>
      </panel>)",
                                             "page.xml");
  const Ref<Object> page = Instantiate(original->Root()), goods = page->Find("Goods");
  page->Get<StorePlanePage>()->SetDataInit(engine::NewObject("slot"), {});
  engine::Engine::Frame(0.1f);
  ASSERT_EQ(goods->ChildCount(), 6);
  EXPECT_EQ(goods->Child(5)->Name(), "taskMessageItem5");
  page->Find("Close")->Get<engine::Button>()->Click();
  EXPECT_FALSE(page);
}
