import { mergeSetJSON } from '#office/model/marks/mark-json.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import type { ListConfig, ListConfigs } from '../node-state.ts'
import { levelPlaceholder, listTypeOf } from './formats/list-formats.ts'
import type { ListLevel } from './level-attrs.ts'
import type { ListInfo } from './list-map.ts'

// The levels of a list as its container's items see them: all that the list leaves out is filled in, and
// each level counts its items while the container is updated.

/** `previous` is what was computed for the list before, and decides which markers look different. */
export function computeListLevels(
  id: string,
  info: ListInfo | null,
  inherited: readonly ListLevel[],
  previous: ListConfigs | undefined,
  schema: Schema,
): ListConfigs {
  const levels: ListConfig[] = []
  for (const [level, base] of inherited.entries()) {
    const look = completeLevel(base, info?.configs?.[level])
    const depends = lowerLevelsIn(look.text, level)
    const before = previous?.[level]
    const isSame =
      before !== undefined && hasSameLook(look, before) && !depends.some(at => levels[at]!.dirty)
    levels.push({
      ...look,
      level,
      type: listTypeOf(look.format),
      marks_instance: isSame ? before.marks_instance : schema.marksFromJSON(look.marks),
      depends,
      dirty: !isSame,
      index: look.start,
    })
  }
  return Object.assign(levels, {
    list_id: id,
    list_type: info?.type ?? 'ul',
    list_indent: info?.indent ?? 0,
  })
}

function completeLevel(
  inherited: ListLevel,
  own: Partial<ListLevel> | null | undefined,
): ListLevel {
  return {
    start: own?.start ?? inherited.start,
    format: own?.format ?? inherited.format,
    text: own?.text ?? inherited.text,
    align: own?.align ?? inherited.align,
    marks: mergeSetJSON(inherited.marks, own?.marks),
  }
}

/** Apart from the number that it starts with, which each item compares for itself. */
function hasSameLook(a: ListLevel, b: ListLevel): boolean {
  return a.format === b.format && a.text === b.text && a.align === b.align && a.marks === b.marks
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
