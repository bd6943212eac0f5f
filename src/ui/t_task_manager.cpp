/*
 * Keeps the ids of the current map's open tasks: Init() reads them from the table, and
 * UpdateTaskList() strikes out the finished ones.
 */
#include "ui/t_task_manager.h"

#include <algorithm>

#include "frame/log_util_zelb.h"
#include "frame/tables/excel_data_helper.h"
#include "net/global_data_manater.h"

void TTaskManager::Init(const Ids& finished) {
  m_tasks.clear();
  if (!ExcelDataHelper::Instance().GetTable("TaskData")) return;
  const std::string& map = GlobalDataManater::Instance().m_mapId;
  for (const RowData* row : ExcelDataHelper::Instance().GetRowList("TaskData", "map_id", map))
    if (!Open(row->id)) m_tasks.push_back(row->id);
  UpdateTaskList(finished);
}

void TTaskManager::UpdateTaskList(const Ids& finished) {
  m_showingReward = false;
  // Without a list the open tasks and the last known finished ids stay as they are.
  if (!finished) return LogUtil_zelb::LogSocket("UpdateTaskList");
  m_finishedIdList = finished;
  std::erase_if(m_tasks, [&](const std::string& id) { return std::ranges::count(*finished, id) > 0; });
}

bool TTaskManager::Open(const std::string& taskId) const { return std::ranges::count(m_tasks, taskId) > 0; }
