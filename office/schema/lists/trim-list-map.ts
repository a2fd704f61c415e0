import { trimSetJSON } from '#office/model/marks/mark-json.ts'
import type { ListConfigs } from '../node-state.ts'
import type { ListLevel, ListLevelJson } from './level-attrs.ts'
import type { ListInfo, ListMap } from './list-map.ts'

/** The types of apps may hand down the levels of a whole list: then its indent is inherited, too. Those here hand down levels alone. */
type InheritedLevels = readonly ListLevel[] | ListConfigs

/** The map without values that lists inherit anyway; the same object when there are none. */
export function trimListMap(
  listMap: ListMap,
  inheritedLevels: (type: ListInfo['type']) => InheritedLevels,
): ListMap {
  let changed = false
  const entries = Object.entries(listMap).map(([id, info]) => {
    const trimmed = info && trimListInfo(info, inheritedLevels(info.type))
    if (trimmed !== info) changed = true
    return [id, trimmed] as const
  })
  return changed ? Object.fromEntries(entries) : listMap
}

function trimListInfo(info: ListInfo, inherited: InheritedLevels): ListInfo {
  const configs = info.configs?.map(
    (config, level) => config && trimLevel(config, inherited[level]!),
  )
  const isIndentRepeated =
    info.indent !== undefined && 'list_indent' in inherited && info.indent === inherited.list_indent
  const isSame = !configs?.some((config, level) => config !== info.configs![level])
  if (isSame && !isIndentRepeated) return info

  const { indent, ...rest } = info
  return {
    ...rest,
    ...(!isIndentRepeated && indent !== undefined && { indent }),
    ...(configs && { configs }),
  }
}

function trimLevel(level: ListLevelJson, inherited: ListLevel): ListLevelJson {
  const trimmed: { -readonly [K in keyof ListLevelJson]: ListLevelJson[K] } = { ...level }
  let changed = false
  for (const key of ['align', 'text', 'format', 'start'] as const) {
    if (level[key] === undefined || level[key] !== inherited[key]) continue
    delete trimmed[key]
    changed = true
  }
  const marks = trimSetJSON(level.marks, inherited.marks)
  if (marks) trimmed.marks = marks
  return changed || marks ? trimmed : level
}
