import { localChild, localName } from '../../drawing/names.ts'
import { readInteger } from '../../drawing/read-values.ts'
import { childElement, childrenNamed, elements, type XmlElement } from '../../xml/xml-element.ts'
import { type DeckPage, pageChain } from './deck-page.ts'
import { familyOf, findModels, type Placeholder } from './placeholders.ts'

/**
 * A shape with all that it leaves to the layout and the master: place, outline, paint, the settings of its
 * text, and the list styles that hold for it, the nearest first.
 */
export function completeShape(
  shape: XmlElement,
  placeholder: Placeholder | undefined,
  page: DeckPage,
): XmlElement {
  const models = placeholder ? findModels(placeholder, page) : []
  const chain = [shape, ...models]
  const kept = elements(shape).filter(child => !/^(?:spPr|style|txBody)$/.test(localName(child)))
  const properties = joinProperties(chain)
  const style = chain.map(one => localChild(one, 'style')).find(Boolean)
  const body = localChild(shape, 'txBody')
  const children = [...kept, properties]
  if (style) children.push(style)
  if (body) {
    const bodies = chain.map(one => localChild(one, 'txBody'))
    children.push(joinBodies(body, bodies, readMasterStyle(placeholder, page)))
  }
  return { ...shape, children }
}

/**
 * What of a shape's properties excludes each other: one fill, one outline, one list of effects. A shape may
 * also name one of the theme's styles in its place.
 */
const slots: readonly { readonly own: RegExp; readonly reference?: string }[] = [
  { own: /^xfrm$/ },
  { own: /^(?:prst|cust)Geom$/ },
  { own: /^(?:(?:no|solid|grad|patt|blip)Fill|grpFill)$/, reference: 'fillRef' },
  { own: /^ln$/, reference: 'lnRef' },
  { own: /^effect(?:Lst|Dag)$/, reference: 'effectRef' },
]

function joinProperties(chain: readonly XmlElement[]): XmlElement {
  const found = slots.map(({ own, reference }) => {
    for (const shape of chain) {
      const properties = localChild(shape, 'spPr')
      const property = properties && elements(properties).find(child => own.test(localName(child)))
      if (property) return property
      const named = reference && localChild(localChild(shape, 'style'), reference)
      if (named && readInteger(named.attributes.idx) > 0) return undefined
    }
    return undefined
  })
  return { name: 'p:spPr', attributes: {}, children: found.filter(child => child !== undefined) }
}

function joinBodies(
  body: XmlElement,
  chain: readonly (XmlElement | undefined)[],
  masterStyle: XmlElement | undefined,
): XmlElement {
  const settings = chain.map(one => childElement(one, 'a:bodyPr'))
  const attributes = Object.assign(
    Object.create(null),
    ...settings.map(one => one?.attributes).reverse(),
  ) as XmlElement['attributes']
  const styles = chain.map(one => childElement(one, 'a:lstStyle'))
  if (masterStyle) styles.push(masterStyle)
  return {
    ...body,
    children: [
      // How far a text was shrunk holds for that text alone.
      { name: 'a:bodyPr', attributes, children: settings[0]?.children ?? [] },
      ...styles.filter(style => style !== undefined),
      ...childrenNamed(body, 'a:p'),
    ],
  }
}

/** What the master says of all placeholders of a kind. */
function readMasterStyle(
  placeholder: Placeholder | undefined,
  page: DeckPage,
): XmlElement | undefined {
  if (!placeholder) return undefined
  const styles = childElement(pageChain(page).at(-1)!.xml, 'p:txStyles')
  const family = familyOf(placeholder)
  if (family === 'title') return childElement(styles, 'p:titleStyle')
  return childElement(styles, family === 'body' ? 'p:bodyStyle' : 'p:otherStyle')
}
