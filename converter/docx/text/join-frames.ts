import type { MarkJson, NodeJson } from '../../document-json.ts'
import type { SharedMarks } from './shared-marks.ts'

type TextFrame = Extract<MarkJson, { _: 'text_frame' }>

/** Puts neighbours with the same line around them into one frame, however else they look. The ends of lines have none. */
export function joinFrames(nodes: readonly NodeJson[], marks: SharedMarks): void {
  let before: TextFrame | undefined
  let frame = frameOf(nodes[0])
  for (const [at, node] of nodes.entries()) {
    const behind = frameOf(nodes[at + 1])
    const own = node.marks
    if (frame && own) {
      const joined = sideOf(isSame(before, frame), isSame(frame, behind))
      if (joined) {
        node.marks = marks.share(own.map(mark => (mark === frame ? { ...frame, joined } : mark)))
      }
    } else if (node.type === 'hard_break' && own) node.marks = marks.without(own, 'text_frame')
    before = frame
    frame = behind
  }
}

const frameOf = (node: NodeJson | undefined): TextFrame | undefined =>
  node?.type === 'hard_break' ? undefined : node?.marks?.find(mark => mark._ === 'text_frame')

const isSame = (one: TextFrame | undefined, other: TextFrame | undefined): boolean =>
  one !== undefined && one.value === other?.value && one.width === other?.width

function sideOf(before: boolean, behind: boolean): TextFrame['joined'] {
  if (before) return behind ? 'both' : 'before'
  return behind ? 'behind' : undefined
}
