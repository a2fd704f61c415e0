import { fittingSize } from '../../../drawing/fitting-size.ts'
import { isRound, letterForm } from '../../../drawing/lettering/letter-forms.ts'
import { emuPerPx, pxFromEmu } from '../../../drawing/units.ts'
import { letterPresetOfNumber } from '../../../drawing/vml/shape-numbers.ts'
import { makeElement } from '../../../xml/make-element.ts'
import { replaceChildren } from '../../../xml/replace-children.ts'
import { childElement, elements, wholeText, type XmlElement } from '../../../xml/xml-element.ts'
import type { Place } from '../place.ts'

/** The form of letters by its name here, which for rare ones has the number that older drawings give it. */
function formOf(type = ''): string {
  const number = /^mso-spt(\d+)$/.exec(type)?.[1]
  return (number && letterPresetOfNumber.get(Number(number))) || (forms.get(type) ?? 'textPlain')
}

const forms: ReadonlyMap<string, string> = new Map([
  ['fontwork-stop', 'textStop'],
  ['fontwork-triangle-up', 'textTriangle'],
  ['fontwork-triangle-down', 'textTriangleInverted'],
  ['fontwork-chevron-up', 'textChevron'],
  ['fontwork-chevron-down', 'textChevronInverted'],
  ['fontwork-arch-up-curve', 'textArchUp'],
  ['fontwork-arch-down-curve', 'textArchDown'],
  ['fontwork-circle-curve', 'textCircle'],
  ['fontwork-open-circle-curve', 'textButton'],
  ['fontwork-arch-up-pour', 'textArchUpPour'],
  ['fontwork-arch-down-pour', 'textArchDownPour'],
  ['fontwork-circle-pour', 'textCirclePour'],
  ['fontwork-open-circle-pour', 'textButtonPour'],
  ['fontwork-curve-up', 'textCurveUp'],
  ['fontwork-curve-down', 'textCurveDown'],
  ['fontwork-fade-up-and-right', 'textCascadeUp'],
  ['fontwork-fade-up-and-left', 'textCascadeDown'],
  ['fontwork-wave', 'textWave1'],
  ['fontwork-inflate', 'textInflate'],
  ['fontwork-fade-right', 'textFadeRight'],
  ['fontwork-fade-left', 'textFadeLeft'],
  ['fontwork-fade-up', 'textFadeUp'],
  ['fontwork-fade-down', 'textFadeDown'],
  ['fontwork-slant-up', 'textSlantUp'],
  ['fontwork-slant-down', 'textSlantDown'],
])

/** A shape that is lower than this share of its width has no room for letters along an ellipse. */
const lowFrom = 0.35
/** What low shapes have instead: forms that bend letters less, and fill the shape. */
const lowForms: ReadonlyMap<string, string> = new Map([
  ['textArchUp', 'textCanUp'],
  ['textArchDown', 'textCanDown'],
])

/** Whether a shape lends its letters its form and paint, and isn't seen itself. `geometry` is `draw:enhanced-geometry`. */
export const isLettering = (geometry: XmlElement | undefined): boolean =>
  geometry?.attributes['draw:text-path'] === 'true'

interface LetteringShape {
  /** what it would be filled with, or else the colour of its line */
  readonly paint: XmlElement
  /** `a:ln` */
  readonly line: XmlElement
  readonly geometry: XmlElement | undefined
  readonly place: Place
}

/** `part` is a shape's `p:txBody`, or in a document its text or the room of that. */
export function makeLettering(
  part: XmlElement,
  { paint, line, geometry, place }: LetteringShape,
): XmlElement {
  const named = formOf(geometry?.attributes['draw:type'])
  const isLow = place.height < lowFrom * place.width
  const form = (isLow && lowForms.get(named)) || named
  const bend = ({ name, attributes }: XmlElement) => {
    const room = { lIns: 0, tIns: 0, rIns: 0, bIns: 0, wrap: 'none', anchor: 'ctr' }
    return makeElement(name, { ...attributes, ...room }, [
      makeElement('a:prstTxWarp', { prst: form }),
    ])
  }
  if (part.name === 'a:bodyPr') return bend(part)
  if (part.name === 'wps:txbx') {
    const color = childElement(paint, 'a:srgbClr')?.attributes.val
    const size = isRound(letterForm(form)) ? sizeAround(place, part) : undefined
    return setWords(part, [
      color ? makeElement('w:color', { 'w:val': color }) : makeElement('w14:textFill', {}, [paint]),
      // in half points
      ...(size ? [makeElement('w:sz', { 'w:val': size * 2 })] : []),
      ...(childElement(line, 'a:solidFill') ? [outlineOf(line)] : []),
    ])
  }
  return replaceChildren(part, child => {
    if (child.name === 'a:p') return paintParagraph(child, paint)
    return child.name === 'a:bodyPr' ? bend(child) : child
  })
}

/** The finest lines have no width, and are seen nevertheless. */
function outlineOf({ attributes, children }: XmlElement): XmlElement {
  const w = Math.max(emuPerPx, Number(attributes.w) || 0)
  return makeElement('w14:textOutline', { ...attributes, w }, children)
}

/** The words of a document have `look` instead of their own. */
function setWords(part: XmlElement, look: readonly XmlElement[]): XmlElement {
  if (part.name !== 'w:rPr') return replaceChildren(part, child => setWords(child, look))
  const others = elements(part).filter(({ name }) => look.every(own => own.name !== name))
  return makeElement(part.name, part.attributes, [...others, ...look])
}

/** pt of letters that fill the arc from one side of their shape to the other */
function sizeAround({ width, height }: Place, words: XmlElement): number {
  // half the way around an ellipse, nearly
  const arc = Math.PI * Math.sqrt((width ** 2 + height ** 2) / 8)
  const box = { width: pxFromEmu(arc), height: Number.POSITIVE_INFINITY }
  return fittingSize(wholeText(words), box)
}

function paintParagraph(paragraph: XmlElement, paint: XmlElement): XmlElement {
  return replaceChildren(paragraph, child => {
    if (child.name === 'a:pPr') {
      return makeElement(child.name, { ...child.attributes, algn: 'ctr' }, child.children)
    }
    const look = childElement(child, 'a:rPr')
    if (!look) return child
    const others = elements(look).filter(({ name }) => !/Fill$/.test(name))
    const painted = makeElement(look.name, look.attributes, [paint, ...others])
    return replaceChildren(child, part => (part === look ? painted : part))
  })
}
