import { isEqual } from 'es-toolkit'
import { own } from '#common/own.ts'
import { mergeSetJSON } from '#office/model/marks/mark-json.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { STATE_PASSING } from '#office/model/state/ranks.ts'
import { type ListLevel, toListLevelJson } from '#office/schema/lists/level-attrs.ts'
import type { ListContainerType } from '#office/schema/lists/list-container.ts'
import { isListParagraph } from '#office/schema/lists/list-paragraph.ts'
import { listContainerState } from '#office/schema/node-state.ts'
import { holderListId } from '../holder-list.ts'

type Levels = readonly ListLevel[]

/**
 * Works out the levels that the lists of this holder's heirs start from. Where the holder's own list is numbered, numbered
 * lists get its levels as they are, and bullet lists get them with bullets for numbers; and the other way round.
 */
export function setListConfigs(node: Node): void {
  // Neither the holder's list nor its paragraphs have changed.
  if (node.state_rank < STATE_PASSING) return
  const list = own(listContainerState(node).list_map ?? {}, holderListId)
  if (!list) {
    node.setState('ol_configs', undefined)
    node.setState('ul_configs', undefined)
    return
  }
  const type = node.type as ListContainerType
  const levels = list.map((level, i) => addParagraphMarks(toListLevelJson(level), node, i))
  const isOrdered = list.list_type === 'ol'
  const others = type.getInheritedListConfigs(node, isOrdered ? 'ul' : 'ol')
  const otherLevels = levels.map((level, i) => ({
    ...level,
    format: others[i]!.format,
    text: others[i]!.text,
  }))
  keepConfigs(node, 'ol_configs', isOrdered ? levels : otherLevels)
  keepConfigs(node, 'ul_configs', isOrdered ? otherLevels : levels)
}

/** Markers look like the text of their level. */
function addParagraphMarks(level: ListLevel, textBlock: Node, index: number): ListLevel {
  const paragraph = textBlock.maybeChild(index) ?? textBlock.firstChild
  if (!paragraph?.is('ListBlock')) return level
  const marks = isListParagraph(paragraph) ? paragraph.listMarksRawJSON : paragraph.textMarksRawJSON
  return marks.length > 0 ? { ...level, marks: mergeSetJSON(level.marks, marks) } : level
}

/** Heirs compare by identity. */
function keepConfigs(node: Node, key: 'ol_configs' | 'ul_configs', levels: Levels): void {
  if (!isEqual(node.getState(key), levels)) node.setState(key, levels)
}
