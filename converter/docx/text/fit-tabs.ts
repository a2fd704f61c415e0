import { rightToLeftLetter } from '#common/text/characters/right-to-left-letters.ts'
import type { MarkJson, NodeJson } from '../../document-json.ts'
import { eastAsianLetters } from '../../fonts/east-asian-letters.ts'
import { lookAlike } from '../../text-order.ts'
import type { SharedMarks } from './shared-marks.ts'

/**
 * Tabs make no line higher: they are drawn in the font of the text beside them. Beside letters of other scripts they keep
 * their own, or the dots of some lines in a list of contents would be larger than those of others.
 */
export function fitTabs(nodes: readonly NodeJson[], marks: SharedMarks): void {
  const fontBeside = (at: number) => {
    const node = nodes[at]!
    const texts = [nodes[at - 1], node, nodes[at + 1]].filter(one => lookAlike(node, one))
    return texts.some(hasOtherScript) ? undefined : node.marks?.filter(isFontMark)
  }
  const first = nodes.findIndex(isSeenText)
  let font = first < 0 ? undefined : fontBeside(first)
  for (const [at, node] of nodes.entries()) {
    if (isSeenText(node)) font = fontBeside(at)
    else if (node.type === 'tab' && font) {
      const others = (node.marks ?? []).filter(mark => !isFontMark(mark))
      node.marks = marks.with(font, others)
    }
  }
}

/** Signs that only turn the text around have fonts, too. */
const isSeenText = ({ text }: NodeJson) => text !== undefined && /[^\s\p{Cf}]/u.test(text)

const hasOtherScript = (node: NodeJson | undefined) =>
  rightToLeftLetter.test(node?.text ?? '') || eastAsianLetters.test(node?.text ?? '')

const isFontMark = ({ _ }: MarkJson) => _ === 'font_size' || _ === 'font_family'
