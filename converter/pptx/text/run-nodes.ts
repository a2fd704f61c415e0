import type { MarkJson, NodeJson } from '../../document-json.ts'
import { freeEndSpaces } from '../../free-end-spaces.ts'
import { withLanguage } from '../../text-order.ts'
import { marksOf, usualSize } from './marks.ts'
import type { TextRun } from './read-runs.ts'
import type { RunProperties } from './run-properties.ts'

interface NodeNeeds {
  /** the look of the text that makes the paragraph's lines as high as they are */
  readonly largest: RunProperties
  readonly readsLeft: boolean
  /** See `TextSource`. */
  readonly ordersByRuns: boolean | undefined
}

/** The text of a paragraph as the engine has it. */
export function runNodes(
  runs: readonly TextRun[],
  { largest, readsLeft, ordersByRuns }: NodeNeeds,
): NodeJson[] {
  const nodes = runs.map((run, at) => {
    const node = toNode(endLine(run, runs[at - 1], largest))
    return ordersByRuns ? inOrder(node, run, readsLeft) : node
  })
  freeEndSpaces(nodes)
  return nodes
}

/** Nobody sees the size of a break, but it makes lines higher: behind text, it is no larger than the largest letters. */
function endLine(run: TextRun, before: TextRun | undefined, { size }: RunProperties): TextRun {
  const isBehindText = run.text === '\n' && before && before.text !== '\n'
  if (!isBehindText || !size || (run.look.size ?? usualSize) <= size) return run
  return { ...run, look: { ...run.look, size } }
}

function inOrder(node: NodeJson, { look }: TextRun, readsLeft: boolean): NodeJson {
  if (node.type !== 'text') return node
  return { ...node, marks: withLanguage(node.marks ?? [], node, look.runsLeft, readsLeft) }
}

function toNode({ text, look, link, isPageNumber, drawn }: TextRun): NodeJson {
  if (drawn) return drawn
  const own = marksOf(look)
  if (text === '\n') return { type: 'hard_break', marks: own }
  if (text === '\t') return { type: 'tab', marks: own }
  const marks: readonly MarkJson[] = link ? [...own, { _: 'link', href: link }] : own
  return isPageNumber ? { type: 'page_number', marks } : { type: 'text', text, marks }
}
