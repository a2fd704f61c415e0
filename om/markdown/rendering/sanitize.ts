import createDOMPurify from 'dompurify'
import { newTab } from '#common/markup/new-tab.ts'
import { withoutSurplusMarks } from '#common/surplus-marks.ts'
import { rightToLeftLetter } from '#common/text/characters/right-to-left-letters.ts'
import { DirectionSigns } from './direction-signs.ts'
import { dropEffects } from './effects.ts'
import { wrapEndlessLines } from './endless-lines.ts'
import { breakEndlessWords } from './endless-words.ts'
import { HeavyElements } from './heavy-elements.ts'
import { dropLoads, loadingAttributes, loadingTags, replaceDrawing, unwrapMedia } from './loads.ts'
import { NamedFonts } from './named-fonts.ts'
import { widenNarrowCell } from './narrow-cells.ts'
import { offsetAttribute } from './offset-segment.ts'
import type { TextPictures } from './text-pictures.ts'
import { dropUnseenSpaces } from './unseen-spaces.ts'

/** What sanitizing puts before the names that a file gives its elements. */
export const namePrefix = 'user-content-'

/** What all the elements and texts of one piece share: its pictures, and counts of what it may have only so much of. */
class PieceOfText {
  readonly fonts = new NamedFonts()
  readonly heavyElements = new HeavyElements()
  readonly directionSigns = new DirectionSigns()

  constructor(
    /** Whether there are Arabic or Hebrew letters. */
    readonly hasRight: boolean,
    readonly pictures?: TextPictures,
  ) {}
}

/**
 * The piece that is being sanitized: there is only one at a time, as that is done in one go. It stands here because the
 * purifier hands its hooks nothing but the node.
 */
let piece = new PieceOfText(false)

// An instance of its own, so that its hooks act on Markdown only.
const purifier = createDOMPurify(window)

purifier.addHook('beforeSanitizeElements', node => replaceDrawing(node, piece.pictures))
purifier.addHook('beforeSanitizeElements', unwrapMedia)
purifier.addHook('beforeSanitizeElements', dropComments)
purifier.addHook('afterSanitizeAttributes', element => dropLoads(element, piece.pictures))
purifier.addHook('afterSanitizeAttributes', dropEffects)
purifier.addHook('afterSanitizeAttributes', element => piece.fonts.bound(element))
purifier.addHook('afterSanitizeAttributes', wrapEndlessLines)
purifier.addHook('afterSanitizeAttributes', widenNarrowCell)
purifier.addHook('afterSanitizeAttributes', element => piece.heavyElements.bound(element))

purifier.addHook('uponSanitizeElement', node => {
  if (!(node instanceof Text)) return
  const text = withoutSurplusMarks(node.data)
  if (text !== node.data) node.data = text
  piece.directionSigns.bound(node)
  dropUnseenSpaces(node)
})

const blocks = new Set(['p', 'h1', 'h2', 'h3', 'h4', 'h5', 'h6', 'ul', 'ol', 'blockquote', 'table'])

// An outermost block is set from the right when its first letter is Arabic or Hebrew, and a list also when most words are.
purifier.addHook('afterSanitizeAttributes', element => {
  if (!blocks.has(element.localName) || element.closest('[dir]')) return
  const isFromRight = piece.hasRight && element.matches('ul, ol') && isMostlyFromRight(element)
  element.setAttribute('dir', isFromRight ? 'rtl' : 'auto')
})

// Amid Arabic or Hebrew, the signs at the ends of code would change places. Words in these scripts alone keep their direction.
purifier.addHook('afterSanitizeAttributes', element => {
  if (!piece.hasRight || element.localName !== 'code' || element.hasAttribute('dir')) return
  const text = element.textContent
  if (/[a-z]/i.test(text) || !rightToLeftLetter.test(text)) element.setAttribute('dir', 'ltr')
})

// The renderer does this for links written in Markdown, but a file may write its own `<a>`.
purifier.addHook('afterSanitizeAttributes', element => {
  if (!element.hasAttribute('href')) return
  if (element.localName !== 'a' && element.localName !== 'area') return
  for (const [name, value] of Object.entries(newTab)) element.setAttribute(name, value)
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

/** By its words outside code. Items often begin with a name in Latin letters. */
function isMostlyFromRight(list: Element): boolean {
  let [words, fromRight] = [0, 0]
  const texts = document.createTreeWalker(list, NodeFilter.SHOW_TEXT)
  for (let text = texts.nextNode(); text; text = texts.nextNode()) {
    if (text.parentElement?.closest('code, pre')) continue
    for (const [word] of text.textContent!.matchAll(/\S+/g)) {
      if (!/\p{L}/u.test(word)) continue
      words += 1
      if (rightToLeftLetter.test(word)) fromRight += 1
    }
  }
  return fromRight * 2 > words
}

/** Sanitizing takes a text with a `<` and a comment for hidden markup, and would drop both. */
function dropComments({ childNodes }: Node): void {
  for (const child of [...childNodes]) {
    if (child instanceof Comment) child.remove()
  }
}

/**
 * The markup as elements that can neither run script nor reach beyond their own place. Without `pictures`, the pictures
 * within the markup itself are left out.
 */
export function sanitizeMarkdown(html: string, pictures?: TextPictures): DocumentFragment {
  piece = new PieceOfText(rightToLeftLetter.test(html), pictures)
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
