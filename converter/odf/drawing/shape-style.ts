import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { readColor } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'
import { noProperties, overlay, type Properties } from '../properties.ts'
import { lookOf, lookOfLevel } from './shape-look.ts'
import type { ShapeText } from './text/drawing-text.ts'
import { makeRoom, wrapsText } from './text-room.ts'

/** How one shape looks, with all that its styles take from others. */
export interface ShapeStyle extends ShapeText {
  readonly properties: Properties
}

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
    looks[level] ??= overlay(lookOfLevel(level, { family, style }, styles), changes)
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

const freeLines = 'style:font-independent-line-spacing'

/**
 * The paragraph style that frames and plain shapes name is meant for new paragraphs. Of those that are there, it sets only the
 * line spacing, as they name all else themselves.
 */
function lineSpacingOf(changes: Properties): Properties {
  const spacing = changes.get(freeLines)
  return spacing === undefined ? noProperties : new Map([[freeLines, spacing]])
}
