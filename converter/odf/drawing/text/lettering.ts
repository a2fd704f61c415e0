import { letterPresetOfNumber } from '../../../drawing/vml/shape-numbers.ts'
import { makeElement } from '../../../xml/make-element.ts'
import { childElement, elements, isElement, type XmlElement } from '../../../xml/xml-element.ts'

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

/** Whether a shape lends its letters its form and paint, and isn't seen itself. `geometry` is `draw:enhanced-geometry`. */
export const isLettering = (geometry: XmlElement | undefined): boolean =>
  geometry?.attributes['draw:text-path'] === 'true'

/** `body` is `p:txBody`, `paint` what the shape would be filled with, or else the colour of its line. */
export function makeLettering(
  body: XmlElement,
  paint: XmlElement,
  geometry: XmlElement | undefined,
): XmlElement {
  const form = formOf(geometry?.attributes['draw:type'])
  return replaceChildren(body, child => {
    if (child.name === 'a:p') return paintParagraph(child, paint)
    if (child.name !== 'a:bodyPr') return child
    const room = { lIns: 0, tIns: 0, rIns: 0, bIns: 0, wrap: 'none', anchor: 'ctr' }
    return makeElement(child.name, { ...child.attributes, ...room }, [
      makeElement('a:prstTxWarp', { prst: form }),
    ])
  })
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

const replaceChildren = (
  parent: XmlElement,
  replace: (child: XmlElement) => XmlElement,
): XmlElement => ({
  ...parent,
  children: parent.children.map(child => (isElement(child) ? replace(child) : child)),
})
