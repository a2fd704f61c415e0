import { withNamedParts } from '../../drawing/drawing-source.ts'
import { readInteger } from '../../drawing/read-values.ts'
import { localChild, localName } from '../../xml/local-name.ts'
import { childElement, childrenNamed, elements, type XmlElement } from '../../xml/xml-element.ts'
import { withNamedPictures } from '../text/picture-bullets.ts'
import { type DeckPage, pageChain } from './deck-page.ts'
import { familyOf, findModels, type Model, type Placeholder } from './placeholders.ts'

/**
 * A shape with what it leaves to the layout and the master: place, outline, paint, the settings of its text, and the list
 * styles that hold for it, the nearest first. Bent letters and letters with depth aren't inherited.
 */
export function completeShape(
  shape: XmlElement,
  placeholder: Placeholder | undefined,
  page: DeckPage,
): XmlElement {
  const hasOwnPlace = findPart(localChild(shape, 'spPr'), /^xfrm$/) !== undefined
  const models = placeholder ? findModels(placeholder, page, hasOwnPlace) : []
  const sources: readonly Model[] = [{ shape, page }, ...models]
  const chain = sources.map(one => one.shape)
  const kept = elements(shape).filter(child => !/^(?:spPr|style|txBody)$/.test(localName(child)))
  const properties = joinProperties(sources)
  const style = chain.map(one => localChild(one, 'style')).find(Boolean)
  const body = localChild(shape, 'txBody')
  const children = [...kept, properties]
  if (style) children.push(style)
  if (body) {
    const bodies = chain.map(one => localChild(one, 'txBody'))
    const styles = sources.map(one => {
      const style = childElement(localChild(one.shape, 'txBody'), 'a:lstStyle')
      return style && withNamedPictures(style, one.page.source)
    })
    children.push(joinBodies(body, bodies, [...styles, readMasterStyle(placeholder, page)]))
  }
  return { ...shape, children }
}

/**
 * The properties of which a shape has one each: a place, an outline, a fill, effects. `own` are the elements that may stand
 * for it in `spPr`, `reference` is the one in `style` that names one of the theme's fills or effects instead.
 */
const slots: readonly { readonly own: RegExp; readonly reference?: string }[] = [
  { own: /^xfrm$/ },
  { own: /^(?:prst|cust)Geom$/ },
  { own: /^(?:(?:no|solid|grad|patt|blip)Fill|grpFill)$/, reference: 'fillRef' },
  { own: /^effect(?:Lst|Dag)$/, reference: 'effectRef' },
  { own: /^scene3d$/ },
]

function joinProperties(sources: readonly Model[]): XmlElement {
  const found = slots.map(({ own, reference }) => {
    for (const { shape, page } of sources) {
      const property = findPart(localChild(shape, 'spPr'), own)
      if (property) {
        return localName(property) === 'blipFill' ? withNamedParts(property, page.source) : property
      }
      if (reference && namesStyle(shape, reference)) return undefined
    }
    return undefined
  })
  return {
    name: 'p:spPr',
    attributes: {},
    children: [...found, joinLines(sources.map(({ shape }) => shape))].filter(
      child => child !== undefined,
    ),
  }
}

const findPart = (parent: XmlElement | undefined, name: RegExp): XmlElement | undefined =>
  parent && elements(parent).find(child => name.test(localName(child)))

function namesStyle(shape: XmlElement, reference: string): boolean {
  const named = localChild(localChild(shape, 'style'), reference)
  return named !== undefined && readInteger(named.attributes.idx) > 0
}

/** The children of `a:ln`. Each may be inherited from another shape, as may its width, which is an attribute. */
const lineParts = [/Fill$/, /Dash$/, /^(?:round|bevel|miter)$/, /^headEnd$/, /^tailEnd$/]

/**
 * The line around the shape (`a:ln`), of which each part comes from the nearest shape that has it. A shape that names one of
 * the theme's lines has all parts by that: it inherits none from the shapes that it takes after.
 */
function joinLines(chain: readonly XmlElement[]): XmlElement | undefined {
  const styled = chain.findIndex(shape => namesStyle(shape, 'lnRef'))
  const lines = chain
    .slice(0, styled < 0 ? chain.length : styled + 1)
    .flatMap(shape => localChild(localChild(shape, 'spPr'), 'ln') ?? [])
  const [nearest] = lines
  if (!nearest || lines.length === 1) return nearest
  return {
    ...nearest,
    attributes: joinAttributes(lines),
    children: lineParts.flatMap(part => {
      return lines.map(line => findPart(line, part)).find(Boolean) ?? []
    }),
  }
}

/** `chain` has the nearest element first, whose attributes win. */
const joinAttributes = (chain: readonly (XmlElement | undefined)[]): XmlElement['attributes'] =>
  Object.assign(Object.create(null), ...chain.map(one => one?.attributes).reverse())

function joinBodies(
  body: XmlElement,
  chain: readonly (XmlElement | undefined)[],
  styles: readonly (XmlElement | undefined)[],
): XmlElement {
  const settings = chain.map(one => childElement(one, 'a:bodyPr'))
  return {
    ...body,
    children: [
      {
        name: 'a:bodyPr',
        attributes: joinAttributes(settings),
        children: [...(settings[0]?.children ?? []), ...inheritedFit(settings)],
      },
      ...styles.filter(style => style !== undefined),
      ...childrenNamed(body, 'a:p'),
    ],
  }
}

const isFit = ({ name }: XmlElement): boolean => /^a:(?:no|norm)Autofit$|^a:spAutoFit$/.test(name)

/**
 * That a text shrinks to fit is inherited. How far one was shrunk holds for that text alone, so a setting that names a
 * degree isn't inherited at all.
 */
function inheritedFit(settings: readonly (XmlElement | undefined)[]): XmlElement[] {
  const fits = settings.map(one => one && elements(one).find(isFit))
  const nearest = fits.find(Boolean)
  const isPlain = nearest?.name === 'a:normAutofit' && Object.keys(nearest.attributes).length === 0
  return isPlain && !fits[0] ? [nearest] : []
}

const styleNames: ReadonlyMap<string, string> = new Map([
  ['title', 'p:titleStyle'],
  ['body', 'p:bodyStyle'],
])

/** What the master says of all placeholders of a kind. */
function readMasterStyle(
  placeholder: Placeholder | undefined,
  page: DeckPage,
): XmlElement | undefined {
  if (!placeholder) return undefined
  const master = pageChain(page).at(-1)!
  const styles = childElement(master.xml, 'p:txStyles')
  const family = styleNames.get(familyOf(placeholder)) ?? 'p:otherStyle'
  const style = childElement(styles, family)
  return style && withNamedPictures(style, master.source)
}
