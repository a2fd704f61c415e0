import type { ListLevelJson, MarkJson, NodeJson } from '../document-json.ts'
import { scaleEquation } from '../equations/scale-equation.ts'
import { smallerBox } from '../fonts/line-box.ts'
import { markedSize, sizeMark } from '../fonts/size-mark.ts'
import type { UsualLook } from '../measuring/usual-look.ts'
import { equationOf, lineBoxOf } from '../node-attrs.ts'
import { round } from '../round.ts'

type Marks = readonly MarkJson[]

/** What is as large as the letters around it. Pictures have sizes of their own. */
const letterTypes: ReadonlySet<string> = new Set([
  'text',
  'tab',
  'hard_break',
  'page_number',
  'page_num_text',
])

/**
 * The same blocks with letters of that share of their size, and of the spaces that they have between them. Markers of
 * lists go with their text. `usual` is what text looks like that says nothing itself.
 */
export function scaleLetters(
  blocks: readonly NodeJson[],
  share: number,
  usual: UsualLook,
): readonly NodeJson[] {
  if (share === 1) return blocks
  // Nodes that look alike share one array of marks, and share the new one, too.
  const known = new Map<Marks, Marks>()
  const smaller = (marks: Marks): Marks => {
    let made = known.get(marks)
    if (!made) {
      made = resized(marks, share, usual.font.size)
      known.set(marks, made)
    }
    return made
  }
  const resize = (node: NodeJson): NodeJson => {
    const { type, attrs, marks = noMarks, content } = node
    if (letterTypes.has(type)) return { ...node, marks: smaller(marks) }
    if (type === 'equation') {
      return {
        ...node,
        attrs: { ...scaleEquation(equationOf(node), share) },
        marks: smaller(marks),
      }
    }
    if (!content && type !== 'paragraph') return node
    const ofText = attrs?.textMarks as Marks | undefined
    const ofMarker = markerMarks(node, usual.lists)
    const lineBox = lineBoxOf(node)
    const looks = {
      // Lines that only follow their letters get lower by themselves.
      ...(lineBox && (!lineBox.size || lineBox.isLeast) && { lineBox: smallerBox(lineBox, share) }),
      ...(ofText && { textMarks: smaller(ofText) }),
      ...(ofMarker && { listMarks: smaller(ofMarker) }),
    }
    return {
      ...node,
      attrs: { ...attrs, ...looks },
      ...(content && { content: content.map(resize) }),
    }
  }
  return blocks.map(resize)
}

const noMarks: Marks = []

const resized = (marks: Marks, share: number, usualSize: number): Marks => [
  sizeMark((markedSize(marks) ?? usualSize) * share),
  ...marks
    .filter(({ _ }) => _ !== 'font_size')
    .map(mark =>
      mark._ === 'letter_spacing' ? { ...mark, value: round(Number(mark.value) * share) } : mark,
    ),
]

/** What the marker before a paragraph looks like: its list says it, and the paragraph what is different. */
function markerMarks({ attrs }: NodeJson, lists: UsualLook['lists'] = {}): Marks | undefined {
  const id = String(attrs?.listId)
  if (!Object.hasOwn(lists, id)) return undefined
  const { configs = [] } = lists[id] as { readonly configs?: readonly ListLevelJson[] }
  const own = (attrs?.listMarks ?? noMarks) as Marks
  const ofLevel = (configs[Number(attrs?.listLevel ?? 0)]?.marks ?? noMarks) as Marks
  return [...own, ...ofLevel.filter(mark => !own.some(({ _ }) => _ === mark._))]
}
