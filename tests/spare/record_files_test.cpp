#include "spare/record_files.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "tests/support/fresh_folder.h"

using FileType = RecordFiles::FileType;

TEST(RecordFiles, ARecordComesBackFromXmlAndBinaryFiles) {
  FileSystemManager::ProjectFolder = FreshFolder() / "";
  const engine::Json record = {
      {"name", "酒吧 <&\"> \U0001F3B2"}, {"look", true}, {"mesh", {{1, -2, 3.5, " a "}, nullptr}}};
  for (FileType type : {FileType::FILE_XML, FileType::FILE_BINARY, FileType::FILE_STREAM})
    RecordFiles::SaveConfig(record, type, "Map7");
  const auto path = [](FileType type) { return FileSystemManager::GetPath(type, "Map7"); };
  EXPECT_EQ(RecordFiles::ReadXml(path(FileType::FILE_XML)), record);
  EXPECT_EQ(RecordFiles::ReadBinary(path(FileType::FILE_BINARY)), record);
  EXPECT_FALSE(std::filesystem::exists(path(FileType::FILE_STREAM)));
}
