/*
 * Builds a small pptx package from XML strings: a master, a layout, a slide and the presentation
 * that lists it. Relationships lead from the slide to its layout and from there to the master, so
 * that a title can take from the next level what it leaves out itself.
 */
import { BuiltPackage } from './container/built-package.ts'
import { presentationPart } from './container/main-part.ts'
import type { ReadingBudget } from './container/reading-budget.ts'
import { parseXml } from './xml/parse-xml.ts'

/**
 * In EMU, 12700 to a point. The title ends at 100000 + 900000 = 1000000, above the other shape,
 * which begins at 1500000.
 */
const place = (y: number) =>
  `<a:xfrm><a:off x="500000" y="${y}"/><a:ext cx="4000000" cy="900000"/></a:xfrm><a:prstGeom prst="roundRect"/>`

const lines =
  '<a:p><a:pPr algn="ctr"/><a:r><a:rPr sz="2400" b="1"/><a:t>Heading</a:t></a:r></a:p><a:p><a:pPr marL="285750" indent="-285750"><a:buChar char="•"/></a:pPr><a:r><a:t>Words that fill more than a line of the shape that they stand in</a:t></a:r></a:p>'

const shape = (id: number, kind: string, look: string, text = lines) =>
  `<p:sp><p:nvSpPr><p:cNvPr id="${id}" name=""/><p:cNvSpPr/><p:nvPr>${kind}</p:nvPr></p:nvSpPr><p:spPr>${look}</p:spPr><p:txBody><a:bodyPr/>${text}</p:txBody></p:sp>`

const title = '<p:ph type="title"/>'
const filled =
  '<a:solidFill><a:srgbClr val="DDEEFF"/></a:solidFill><a:ln w="12700"><a:solidFill><a:srgbClr val="336699"/></a:solidFill></a:ln>'

const page = (name: string, shapes: string) =>
  `<p:${name}><p:cSld><p:spTree>${shapes}</p:spTree></p:cSld></p:${name}>`

/** A deck of one slide that has what most slides have. `rehearsal.ts` says what it is read for. */
export function makeUsualDeck(budget: ReadingBudget): BuiltPackage {
  const deck = new BuiltPackage(presentationPart, budget)
  const add = (part: string, xml: string) => {
    deck.add(part, parseXml(new TextEncoder().encode(xml)))
    return part
  }
  const relate = (part: string, type: string, target: string) =>
    deck.relate(part, { type, target, external: false })
  const master = add('ppt/master.xml', page('sldMaster', shape(2, title, place(100_000))))
  // The empty look leaves the title without a place of its own, here and on the slide. Only the
  // master states one, and the type of the placeholder is what connects the three.
  const layout = add('ppt/layout.xml', page('sldLayout', shape(2, title, '')))
  const slide = add(
    'ppt/slide.xml',
    page('sld', shape(2, title, '') + shape(3, '', place(1_500_000) + filled)),
  )
  relate(layout, 'slideMaster', master)
  relate(slide, 'slideLayout', layout)
  const id = relate(deck.mainPart, 'slide', slide)
  // Comes last, as it needs the id of the relationship to the slide.
  add(
    deck.mainPart,
    `<p:presentation><p:sldIdLst><p:sldId r:id="${id}"/></p:sldIdLst><p:sldSz cx="9144000" cy="5143500"/></p:presentation>`,
  )
  return deck
}
