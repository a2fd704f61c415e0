import type { TextAnchor, TextSide, TextWrap } from '../../art/text-drawing.ts'
import type { Properties } from '../properties.ts'

const wraps: ReadonlyMap<string, TextWrap> = new Map([
  ['none', 'TopAndBottom'],
  ['run-through', 'None'],
])

/** Where text stands at one side only */
const textSides: ReadonlyMap<string, TextSide> = new Map([
  ['left', 'left'],
  ['right', 'right'],
  ['biggest', 'largest'],
  ['dynamic', 'roomy'],
])
/** The same in paragraphs that run to the left, where "left" means before the drawing, and "right" behind it. */
const leftwardTextSides: ReadonlyMap<string, TextSide> = new Map([
  ...textSides,
  ['left', 'right'],
  ['right', 'left'],
])

/** How the text around a drawing avoids it. `name` is that of the drawing's element. */
export function readWrap(
  name: string,
  look: Properties,
  isLeftward: boolean,
): Pick<TextAnchor, 'wrap' | 'textSide' | 'isBehindText' | 'isKeptInText'> {
  const own = look.get('style:wrap')
  // Without a word of it, text runs beside frames, and below shapes. A drawing that names "run-through" itself, but no
  // layer, lies below the text.
  const wrap = own ?? (name === 'draw:frame' ? 'parallel' : 'run-through')
  const layer = look.get('style:run-through') || (own === undefined ? 'foreground' : 'background')
  return {
    wrap: wraps.get(wrap) ?? 'Square',
    textSide: (isLeftward ? leftwardTextSides : textSides).get(wrap),
    isBehindText: wrap === 'run-through' && layer === 'background',
    isKeptInText: name === 'draw:frame' && wrap === 'none',
  }
}
