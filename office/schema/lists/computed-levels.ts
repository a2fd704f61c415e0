import { type MarkJsonSet, mergeSetJSON } from '#office/model/marks/mark-json.ts'
import { noMarks } from '#office/model/marks/mark-set.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import type { ListConfig, ListConfigs } from '../node-state.ts'
import { levelPlaceholder, listTypeOf } from './formats/list-formats.ts'
import type { ListLevel } from './level-attrs.ts'
import type { ListInfo } from './list-map.ts'

// The levels of a list as its container's items see them: all that the list leaves out is filled in, and
// each level counts its items while the container is updated.

type LevelRecord = { -readonly [K in keyof ListConfig]: ListConfig[K] }

/** `previous` is what was computed for the list before, and decides which markers look different. */
export function computeListLevels(
  id: string,
  info: ListInfo | null,
  inherited: readonly ListLevel[],
  previous: ListConfigs | undefined,
  schema: Schema,
): ListConfigs {
  const levels: LevelRecord[] = []
  for (const [level, base] of inherited.entries()) {
    const record = computeLevel(level, base, info?.configs?.[level])
    const before = previous?.[level]
    record.dirty =
      !before ||
      record.depends.some(lower => levels[lower]!.dirty) ||
      record.format !== before.format ||
      record.text !== before.text ||
      record.align !== before.align ||
      record.marks !== before.marks
    record.marks_instance =
      before && !record.dirty ? before.marks_instance : schema.marksFromJSON(record.marks)
    levels.push(record)
  }
  return Object.assign(levels, {
    list_id: id,
    list_type: info?.type ?? 'ul',
    list_indent: info?.indent ?? 0,
  })
}

/** `computeListLevels` then sets `dirty` and `marks_instance`, for which it needs the level as it was before. */
function computeLevel(
  level: number,
  inherited: ListLevel,
  own: Partial<ListLevel> | null | undefined,
): LevelRecord {
  const start = own?.start ?? inherited.start
  const format = own?.format ?? inherited.format
  const text = own?.text ?? inherited.text
  const marks: MarkJsonSet = mergeSetJSON(inherited.marks, own?.marks)
  return {
    level,
    type: listTypeOf(format),
    start,
    format,
    text,
    align: own?.align ?? inherited.align,
    marks,
    marks_instance: noMarks,
    depends: lowerLevelsIn(text, level),
    dirty: false,
    index: start,
  }
}

function lowerLevelsIn(text: string, level: number): readonly number[] {
  return Array.from(text.matchAll(levelPlaceholder), match => Number(match[1]) - 1).filter(
    shown => shown >= 0 && shown < level,
  )
}

/** For a container whose lists are what they were at the last update. */
export function restartListLevels(levels: ListConfigs): void {
  for (const level of levels) {
    level.dirty = false
    level.index = level.start
  }
}
