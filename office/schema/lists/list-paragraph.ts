import { mergeSetJSON } from '#office/model/marks/mark-json.ts'
import { noMarks } from '#office/model/marks/mark-set.ts'
import { mergePair } from '#office/model/marks/merge-pair.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { listIdOf, listLevelOf } from '#office/model/schema/list-block-type.ts'
import type { GlobalState } from '#office/model/state/global-state.ts'
import { STATE_NONE, STATE_REDRAW, STATE_UPDATE } from '#office/model/state/ranks.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { emptyArray } from '#office/model/values/empty.ts'
import { type ListConfigs, paragraphState } from '../node-state.ts'
import { countListItem, fillListText } from './formats/list-items.ts'

// What paragraph types know of lists: a paragraph is an item of the list that its `listId` names among
// those of the container around it.

/** A paragraph is in a list exactly when it has an id, whether the container knows that list or not. */
export function isListParagraph(node: Node): boolean {
  return listIdOf(node) !== null
}

/** Whether the last update found the paragraph's list in the container: only then is there a marker. */
export function isValidListBlock(node: Node): boolean {
  return isListParagraph(node) && Boolean(paragraphState(node).list_config)
}

interface ListParagraphType {
  readonly name: string
  mergeListMarks(node: Node): number
}

/** Registers the updates that give paragraphs of the type their numbers in lists, and the style of their markers. */
export function registerListParagraph(map: StateMap, type: ListParagraphType): void {
  map.register(map.UPDATE_START, type.name, 'set_list_info', null, setListInfo)
  map.register(map.SELF_START, type.name, 'merge_list_marks', null, node =>
    type.mergeListMarks(node),
  )
}

/** Takes the next number of the paragraph's list. Outside a container that counts, all stays as it is. */
function setListInfo(node: Node, state: GlobalState): number {
  if (!state.getListMap()) return STATE_NONE
  const { list_configs: previous, list_path: previousPath } = paragraphState(node)
  const id = listIdOf(node)
  const levels = id === null ? undefined : state.getListConfigs<ListConfigs>(id)
  if (!levels) {
    if (!previous) return STATE_NONE
    for (const key of ['list_configs', 'list_path', 'list_config', 'list_index', 'list_head']) {
      node.setState(key, null)
    }
    return STATE_REDRAW
  }

  const level = listLevelOf(node)
  const path = countListItem(levels, level)
  node.setState('list_configs', levels)
  node.setState('list_path', path)
  node.setState('list_config', levels[level])
  node.setState('list_index', path[level])
  node.setState('list_head', level === 0 && path[0] === levels[0]!.start)
  const isSame =
    node.state_rank < STATE_UPDATE &&
    previous != null &&
    hasSameMarker(levels, path, previous, previousPath ?? emptyArray)
  return isSame ? STATE_NONE : STATE_REDRAW
}

function hasSameMarker(
  levels: ListConfigs,
  path: readonly number[],
  previous: ListConfigs,
  previousPath: readonly number[],
): boolean {
  const level = levels[path.length - 1]!
  const isSameAt = (at: number) => levels[at]!.type === 'ul' || previousPath[at] === path[at]
  return (
    previous.list_id === levels.list_id &&
    previous.list_type === levels.list_type &&
    previous.list_indent === levels.list_indent &&
    !level.dirty &&
    isSameAt(level.level) &&
    level.depends.every(isSameAt)
  )
}

/** The paragraph's own marks override those of its level. */
export function mergeListMarks(node: Node): number {
  const level = paragraphState(node).list_config
  const json = level ? mergeSetJSON(level.marks, node.listMarksRawJSON) : emptyArray
  node.setState('list_marks_json', json)
  node.setState('list_marks', level ? mergePair(level.marks_instance, node.listMarksRaw) : noMarks)
  return STATE_REDRAW
}

/** The marker before the paragraph's text; empty outside lists. */
export function getListText(node: Node): string {
  const { list_config: level, list_configs: levels, list_path: path } = paragraphState(node)
  if (!level || !levels || !path) return ''
  return fillListText(level.text, levels, path)
}
