import { emuFromPt } from '../../drawing/units.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { readColor, readEmu } from '../lengths.ts'
import { noProperties, type OdfStyles, overlay, type Properties } from '../odf-styles.ts'
import { sideOf } from '../side-of.ts'
import type { ShapeText } from './text/drawing-text.ts'
import { wrapsAll } from './usual-drawing-look.ts'

/** How one shape looks, with all that its styles take from others. */
export interface ShapeStyle extends ShapeText {
  readonly properties: Properties
}

/** Outlines have a style for each level, with its number at the end of the name. */
const outlineName = /^(.*outline)1$/

const anchors: ReadonlyMap<string, string> = new Map([
  ['middle', 'ctr'],
  ['bottom', 'b'],
])

const known = new WeakMap<OdfStyles, Map<string, ShapeStyle>>()

/** One object for all shapes that name the same styles. `ground` is the colour behind the shape. */
export function readShapeStyle(
  shape: XmlElement,
  styles: OdfStyles,
  ground: string | undefined,
): ShapeStyle {
  const { name, attributes } = shape
  const names = ['presentation:style-name', 'draw:style-name', 'draw:text-style-name']
  const key = [name, ground, ...names.map(attribute => attributes[attribute])].join(' ')
  const found = known.get(styles) ?? new Map<string, ShapeStyle>()
  known.set(styles, found)
  let style = found.get(key)
  if (!style) {
    style = readStyle(shape, styles, ground)
    found.set(key, style)
  }
  return style
}

function readStyle(
  { name, attributes }: XmlElement,
  styles: OdfStyles,
  ground: string | undefined,
): ShapeStyle {
  const ofPresentation = attributes['presentation:style-name']
  const family = ofPresentation === undefined ? 'graphic' : 'presentation'
  const style = ofPresentation ?? attributes['draw:style-name']
  const isFrame = name === 'draw:frame' && family === 'graphic'
  const all = lookOf({ element: name, family, style }, styles)
  const properties = isFrame ? withoutUsualPaint(all, styles.changesOf(family, style)) : all
  const ofText = styles.changesOf('paragraph', attributes['draw:text-style-name'])
  const changes = name === 'draw:custom-shape' ? ofText : lineSpacingOf(ofText)
  const looks: Properties[] = []
  const lookAt = (level: number) => {
    looks[level] ??= overlay(lookOfLevel(styles, family, style, level), changes)
    return looks[level]
  }
  const fill = properties.get('draw:fill')
  const own = fill === 'solid' ? readColor(properties.get('draw:fill-color')) : undefined
  return {
    properties,
    text: {
      lookAt,
      listStyle: findListStyle(styles, family, style),
      tabs: styles.findIn(family, style, ['style:paragraph-properties', 'style:tab-stops']),
      ground: own ?? (fill === 'none' || fill === undefined ? ground : undefined),
    },
    room: makeRoom(properties, {
      isWrapped: wrapsText(name, properties),
      columns: styles.findIn(family, style, ['style:graphic-properties', 'style:columns']),
    }),
  }
}

/** The style that programs give every text box */
const frameStyle = 'Frame'

/** What decides how a shape looks, by name */
interface LookNames {
  /** such as "draw:frame" */
  readonly element: string
  readonly family: string
  readonly style: string | undefined
}

/** Shapes that hold a text box name the style of such frames, but look like other shapes. */
export function lookOf({ element, family, style }: LookNames, styles: OdfStyles): Properties {
  const names = element === 'draw:frame' ? [] : styles.withParents(family, style)
  const frame = names.indexOf(frameStyle)
  if (frame === -1) return styles.propertiesOf(family, style)
  return withOwn(styles.propertiesOf(family, undefined), family, names.slice(0, frame), styles)
}

/** A look with what each of these styles says itself, the nearest of which comes first. */
const withOwn = (
  below: Properties,
  family: string,
  names: readonly string[],
  styles: OdfStyles,
): Properties =>
  names.reduceRight((look, name) => overlay(look, styles.ownPropertiesOf(family, name)), below)

/** The style of a frame that shows the text of another file, which has `styles` of its own. */
export function embeddedStyle(styles: OdfStyles, ground: string | undefined): ShapeText {
  const look = styles.propertiesOf('paragraph', undefined)
  const text = { lookAt: () => look, listStyle: undefined, tabs: undefined, ground }
  return { text, room: makeRoom(noProperties, { isWrapped: true }) }
}

/** The line and the ground that hold for all drawings aren't meant for frames and pictures: their own styles name them. */
function withoutUsualPaint(properties: Properties, named: Properties): Properties {
  const usual = ['draw:stroke', 'draw:fill'].filter(
    name => properties.has(name) && !named.has(name),
  )
  return usual.length > 0
    ? new Map([...properties].filter(([name]) => !usual.includes(name)))
    : properties
}

/** Levels below the first one have styles of their own, over which the shape's own changes count. */
function lookOfLevel(
  styles: OdfStyles,
  family: string,
  style: string | undefined,
  level: number,
): Properties {
  const whole = styles.propertiesOf(family, style)
  if (family === 'graphic' || level === 0) return whole
  const names = styles.withParents(family, style)
  const first = names.findIndex(name => outlineName.test(name))
  // Where none of them is an outline's, this is a name that no style has.
  const outline = `${outlineName.exec(names[first] ?? '')?.[1]}${level + 1}`
  if (!styles.find(family, outline)) return whole
  return withOwn(styles.propertiesOf(family, outline), family, names.slice(0, first), styles)
}

/** It stands inside the style or is named by it. */
function findListStyle(
  styles: OdfStyles,
  family: string,
  name: string | undefined,
): XmlElement | undefined {
  for (const next of styles.withParents(family, name)) {
    const style = styles.find(family, next)
    const named = styles.find('text:list-style', style?.attributes['style:list-style-name'])
    const inner = childElement(childElement(style, 'style:graphic-properties'), 'text:list-style')
    if (named ?? inner) return named ?? inner
  }
  return undefined
}

/** Frames are as wide as they say or as their text is, whatever holds for the texts of other shapes. */
function wrapsText(name: string, properties: Properties): boolean {
  if (name === 'draw:frame') return properties.get('draw:auto-grow-width') !== 'true'
  return properties.has(wrapsAll) || properties.get('fo:wrap-option') !== 'no-wrap'
}

const freeLines = 'style:font-independent-line-spacing'

/**
 * The paragraph style that frames and plain shapes name is meant for new paragraphs. Of those that are there, it sets only the
 * line spacing, as they name all else themselves.
 */
function lineSpacingOf(changes: Properties): Properties {
  const spacing = changes.get(freeLines)
  return spacing === undefined ? noProperties : new Map([[freeLines, spacing]])
}

/** EMU by which a frame may be narrower than the text that it was made for */
const rounding = emuFromPt(1)

interface LineBreaks {
  readonly isWrapped: boolean
  /** `style:columns` */
  readonly columns?: XmlElement | undefined
}

/** `a:bodyPr` */
function makeRoom(properties: Properties, { isWrapped, columns }: LineBreaks): XmlElement {
  const inset = (side: string) => readEmu(sideOf(properties, 'frame:padding', side)) ?? 0
  const isVertical = /^tb/.test(properties.get('style:writing-mode') ?? '')
  return makeElement('a:bodyPr', {
    lIns: inset('left'),
    tIns: inset('top'),
    rIns: Math.max(0, inset('right') - (isWrapped ? rounding : 0)),
    bIns: inset('bottom'),
    anchor: anchors.get(properties.get('draw:textarea-vertical-align') ?? '') ?? 't',
    wrap: isWrapped ? 'square' : 'none',
    numCol: columns?.attributes['fo:column-count'],
    spcCol: columns && readEmu(columns.attributes['fo:column-gap']),
    vert: isVertical ? 'eaVert' : undefined,
  })
}
