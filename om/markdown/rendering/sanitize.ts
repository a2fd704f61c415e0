import createDOMPurify from 'dompurify'
import { withoutSurplusMarks } from '#common/surplus-marks.ts'
import { boundDirectionSigns, forgetDirectionSigns } from './direction-signs.ts'
import { dropEffects, forgetFonts } from './effects.ts'
import { wrapEndlessLines } from './endless-lines.ts'
import { breakEndlessWords } from './endless-words.ts'
import { dropLoads, loadingAttributes, loadingTags, replaceDrawing, unwrapMedia } from './loads.ts'
import { widenNarrowCell } from './narrow-cells.ts'
import { offsetAttribute } from './offset-segment.ts'
import { dropUnseenSpaces } from './unseen-spaces.ts'

/** What sanitizing puts before the names that a file gives its elements. */
export const namePrefix = 'user-content-'

// An instance of its own, so that its hook acts on Markdown only.
const purifier = createDOMPurify(window)

purifier.addHook('beforeSanitizeElements', replaceDrawing)
purifier.addHook('beforeSanitizeElements', unwrapMedia)
purifier.addHook('beforeSanitizeElements', dropComments)
purifier.addHook('afterSanitizeAttributes', dropLoads)
purifier.addHook('afterSanitizeAttributes', dropEffects)
purifier.addHook('afterSanitizeAttributes', wrapEndlessLines)
purifier.addHook('afterSanitizeAttributes', widenNarrowCell)

purifier.addHook('uponSanitizeElement', node => {
  if (!(node instanceof Text)) return
  const text = withoutSurplusMarks(node.data)
  if (text !== node.data) node.data = text
  boundDirectionSigns(node)
  dropUnseenSpaces(node)
})

const blocks = new Set(['p', 'h1', 'h2', 'h3', 'h4', 'h5', 'h6', 'ul', 'ol', 'blockquote', 'table'])

// An outermost block is set from the right when its first letter is Arabic or Hebrew.
purifier.addHook('afterSanitizeAttributes', element => {
  if (blocks.has(element.localName) && !element.closest('[dir]'))
    element.setAttribute('dir', 'auto')
})

// The renderer does this for links written in Markdown, but a file may write its own `<a>`.
purifier.addHook('afterSanitizeAttributes', element => {
  if (!element.hasAttribute('href')) return
  if (element.localName !== 'a' && element.localName !== 'area') return
  element.setAttribute('target', '_blank')
  element.setAttribute('rel', 'noreferrer noopener')
})

/** Cells that the spans of a piece may cover: the browser makes room for each of them. */
const mostSpannedCells = 100_000
let spannedCells = 0

purifier.addHook('afterSanitizeAttributes', element => {
  if (!(element instanceof HTMLTableCellElement)) return
  const { colSpan, rowSpan } = element
  // No rows: all that follow.
  const covered = colSpan * (rowSpan || mostSpannedCells)
  if (covered === 1) return
  spannedCells += covered
  if (spannedCells <= mostSpannedCells) return
  spannedCells -= covered
  element.removeAttribute('colspan')
  element.removeAttribute('rowspan')
})

/** Choices of all lists of a piece: the browser styles each anew when the text is zoomed, though none is in view. */
const mostOptions = 1000
let optionCount = 0

purifier.addHook('afterSanitizeAttributes', element => {
  if (!(element instanceof HTMLSelectElement)) return
  element.length = Math.min(element.length, mostOptions - optionCount)
  optionCount += element.length
})

const builtField = /^(?:date|datetime-local|file|month|time|week)$/
/** Browsers build each of them of many parts, such as those of a date. A text has few; further ones are plain. */
const mostBuiltFields = 10
let builtFieldCount = 0

purifier.addHook('afterSanitizeAttributes', element => {
  if (!(element instanceof HTMLInputElement) || !builtField.test(element.type)) return
  builtFieldCount += 1
  if (builtFieldCount > mostBuiltFields) element.type = 'text'
})

/** Nobody should give a password to a text. */
purifier.addHook('afterSanitizeAttributes', element => {
  if (element instanceof HTMLInputElement && element.type === 'password') element.type = 'hidden'
})

/** They open over the whole page, or open others there. */
const overlayAttributes = [
  'popover',
  'popovertarget',
  'popovertargetaction',
  'command',
  'commandfor',
  'interestfor',
]

/** Sanitizing takes a text with a `<` and a comment for hidden markup, and would drop both. */
function dropComments({ childNodes }: Node): void {
  for (const child of [...childNodes]) {
    if (child instanceof Comment) child.remove()
  }
}

/** The markup as elements that can neither run script nor reach beyond their own place. */
export function sanitizeMarkdown(html: string): DocumentFragment {
  spannedCells = 0
  optionCount = 0
  builtFieldCount = 0
  forgetFonts()
  forgetDirectionSigns()
  const safe = purifier.sanitize(html, {
    USE_PROFILES: { html: true },
    ADD_ATTR: ['target', offsetAttribute],
    // A style sheet restyles the whole viewer, a form can pass for a login, and texts stand still.
    FORBID_TAGS: ['style', 'form', 'marquee', 'blink', ...loadingTags],
    FORBID_ATTR: [...overlayAttributes, ...loadingAttributes],
    // An element named like a global of the page would otherwise take its place.
    SANITIZE_NAMED_PROPS: true,
    RETURN_DOM_FRAGMENT: true,
  })
  if (!safe) throw new Error('The Markdown could not be sanitized.')
  breakEndlessWords(safe)
  return safe
}
