import type { MarkJson, NodeJson } from '../../document-json.ts'
import { runsLeft } from '../../text-order.ts'
import type { SharedMarks } from './shared-marks.ts'

type TextFrame = Extract<MarkJson, { _: 'text_frame' }>

/**
 * Puts neighbours with the same line around them into one frame, however else they look. The ends of lines have none.
 * `paragraphRunsLeft` says which way the paragraph itself runs.
 */
export function joinFrames(
  nodes: readonly NodeJson[],
  marks: SharedMarks,
  paragraphRunsLeft: boolean,
): void {
  let before: Joint = 'none'
  for (const [at, node] of nodes.entries()) {
    const frame = frameOf(node)
    const own = node.marks
    const behind = jointOf(node, nodes[at + 1], paragraphRunsLeft)
    if (frame && own) {
      const joined = sideOf(
        before === 'along' || behind === 'against',
        behind === 'along' || before === 'against',
      )
      if (joined) {
        node.marks = marks.share(own.map(mark => (mark === frame ? { ...frame, joined } : mark)))
      }
    } else if (node.type === 'hard_break' && own) node.marks = marks.without(own, 'text_frame')
    before = behind
  }
}

/** Two words that run against their paragraph change places: the second stands before the first. */
type Joint = 'none' | 'along' | 'against'

function jointOf(node: NodeJson, next: NodeJson | undefined, paragraphRunsLeft: boolean): Joint {
  const frame = frameOf(node)
  if (!frame || !next || !isSame(frame, frameOf(next))) return 'none'
  const isAgainst = [node, next].every(
    one => runsLeft(one, paragraphRunsLeft) !== paragraphRunsLeft,
  )
  return isAgainst ? 'against' : 'along'
}

const frameOf = (node: NodeJson | undefined): TextFrame | undefined =>
  node?.type === 'hard_break' ? undefined : node?.marks?.find(mark => mark._ === 'text_frame')

const isSame = (one: TextFrame, other: TextFrame | undefined): boolean =>
  one.value === other?.value && one.width === other?.width

function sideOf(before: boolean, behind: boolean): TextFrame['joined'] {
  if (before) return behind ? 'both' : 'before'
  return behind ? 'behind' : undefined
}
