import { makeElement } from '../../xml/make-element.ts'
import { elements, type XmlElement } from '../../xml/xml-element.ts'
import type { DrawingParts } from '../drawing/drawing-parts.ts'
import type { OdfStyles } from '../odf-styles.ts'
import { isPicture, makeLevel } from './list-level.ts'

export interface NumberedList {
  readonly style: XmlElement
  /** The level that begins anew with the list. Where nobody said which, it is that of the first item. */
  restart?: number | undefined
  /** what it begins with, if not as its style says */
  readonly start?: number | undefined
  /** For a mere look, which some items of another list have: that list, which counts them. */
  readonly counted?: NumberedList
  /** The list itself or one of its looks: the one that its first item has, as that says which number comes first. */
  first?: NumberedList
}

export interface Numbering {
  /** the definition of each list style that is used */
  readonly definitions: ReadonlyMap<XmlElement, number>
  /** The first has the number 1. */
  readonly lists: readonly NumberedList[]
}

interface PartNeeds {
  readonly styles: OdfStyles
  /** gives the id by which the part refers to a picture */
  readonly addPicture: DrawingParts['addPicture']
  /** 1/20 pt between tab stops, in texts whose stops count from the indent */
  readonly tabStep: number | undefined
}

/** Writes what the lists of a text look like. */
export function makeNumberingPart(
  { definitions, lists }: Numbering,
  { styles, addPicture, tabStep }: PartNeeds,
): XmlElement {
  const pictures = new Set<string>()
  const makeLevels = (style: XmlElement) =>
    elements(style).map(level => {
      const picture = isPicture(level)
        ? addPicture(level.attributes['xlink:href'] ?? '')
        : undefined
      if (picture) pictures.add(picture)
      return makeLevel(level, styles, { tabStep, picture })
    })
  const defined = Array.from(definitions, ([style, id]) =>
    makeElement('w:abstractNum', { 'w:abstractNumId': id }, makeLevels(style)),
  )
  const numbered = lists.map((list, index) => {
    const { style, counted = list } = list
    const looks = list === counted ? [] : makeLevels(style).map(overrideLevel)
    return makeElement('w:num', { 'w:numId': index + 1 }, [
      makeElement('w:abstractNumId', { 'w:val': definitions.get(counted.style) }),
      ...looks,
      (counted.first ?? counted) === list ? overrideStart(counted, style) : undefined,
    ])
  })
  return makeElement('w:numbering', {}, [
    ...Array.from(pictures, makePictureBullet),
    ...defined,
    ...numbered,
  ])
}

const overrideLevel = (level: XmlElement) =>
  makeElement('w:lvlOverride', { 'w:ilvl': level.attributes['w:ilvl'] }, [level])

function overrideStart({ restart = 0, start }: NumberedList, style: XmlElement): XmlElement {
  const usual = elements(style)[restart]?.attributes['text:start-value'] ?? 1
  return makeElement('w:lvlOverride', { 'w:ilvl': restart }, [
    makeElement('w:startOverride', { 'w:val': start ?? usual }),
  ])
}

/** The id of the part's picture is also that by which levels refer to it. */
function makePictureBullet(id: string): XmlElement {
  const image = makeElement('v:imagedata', { 'r:id': id })
  return makeElement('w:numPicBullet', { 'w:numPicBulletId': id }, [
    makeElement('w:pict', {}, [makeElement('v:shape', {}, [image])]),
  ])
}
