/*
 * Builds small presentations in memory for tests, converts them and finds nodes in the result.
 * `makeDeck` wraps the given bits of XML into the parts of a package, `convertDeck` runs the
 * conversion on it, and the other helpers write XML for shapes or walk through the nodes.
 */
import type { OfficePackage } from '../../container/office-package.ts'
import type { NodeJson } from '../../document-json.ts'
import { FileImages } from '../../images/file-images.ts'
import { makePackage, type Parts, relationshipsXml } from '../../testing/make-package.ts'
import { convertPptx } from '../convert-pptx.ts'

export interface DeckParts {
  /** what stands in each slide's `p:spTree`; a whole `p:sld` where more is needed */
  readonly slides: readonly string[]
  /**
   * Like a slide, the layout and the master are either what stands in `p:spTree` or a whole
   * element.
   */
  readonly layout?: string
  readonly master?: string
  /** more attributes and children of `p:presentation` */
  readonly attributes?: string
  readonly settings?: string
  /** what slides refer to, by relationship id */
  readonly links?: Readonly<Record<string, readonly [type: string, target: string]>>
  /**
   * Added last, so a part with the name of a usual one replaces it.
   */
  readonly parts?: Parts
}

/**
 * The test for `<p:sld` also holds for `<p:sldLayout` and `<p:sldMaster`, so whole elements of all
 * three kinds pass unchanged.
 */
const page = (name: string, content = '') =>
  content.startsWith('<p:sld')
    ? content
    : `<p:${name}><p:cSld><p:spTree>${content}</p:spTree></p:cSld></p:${name}>`

/** A deck whose slides all have one layout. Names of parts are those of usual files. */
export function makeDeck(deck: DeckParts): OfficePackage {
  // `links` come after the layout's relationship, so one with the id `layout` would replace it.
  const slides = deck.slides.map((content, at) => {
    const name = `slide${at + 1}.xml`
    return {
      [`ppt/slides/${name}`]: page('sld', content),
      [`ppt/slides/_rels/${name}.rels`]: relationshipsXml({
        layout: ['slideLayout', '../slideLayouts/slideLayout1.xml'],
        ...deck.links,
      }),
    }
  })
  // The same ids stand in the list of slides and in the relationships, which is how a slide is
  // found. The slide size below is 960 by 540 px.
  const ids = deck.slides.map((_, at) => `s${at + 1}`)
  return makePackage({
    'ppt/presentation.xml': `<p:presentation ${deck.attributes ?? ''}>
      <p:sldIdLst>${ids.map(id => `<p:sldId r:id="${id}"/>`).join('')}</p:sldIdLst>
      <p:sldSz cx="9144000" cy="5143500"/>${deck.settings ?? ''}</p:presentation>`,
    'ppt/_rels/presentation.xml.rels': relationshipsXml(
      Object.fromEntries(ids.map((id, at) => [id, ['slide', `slides/slide${at + 1}.xml`]])),
    ),
    'ppt/slideLayouts/slideLayout1.xml': page('sldLayout', deck.layout),
    'ppt/slideLayouts/_rels/slideLayout1.xml.rels': relationshipsXml({
      master: ['slideMaster', '../slideMasters/slideMaster1.xml'],
    }),
    'ppt/slideMasters/slideMaster1.xml': page('sldMaster', deck.master),
    ...Object.assign({}, ...slides),
    ...deck.parts,
  })
}

export function convertDeck(deck: DeckParts) {
  const file = makeDeck(deck)
  const images = new FileImages(file)
  const { content, comment } = convertPptx(file, images)
  const document = content.data
  // Relies on the order of the document's children: the masters are second and the slides third.
  // In a slide, the objects are the content of its second child.
  const [, masters, slideContainer] = document.content!
  return {
    images,
    document,
    comments: comment.data,
    masters: masters!.content!,
    slides: slideContainer!.content!,
    /** the objects of a slide, back to front */
    objects: (slide = 0): NodeJson[] => slideContainer!.content![slide]!.content![1]!.content!,
  }
}

/** All nodes of a type, in reading order. */
export function nodesOfType(root: NodeJson, type: string): NodeJson[] {
  // A node comes before those inside it, and the search goes on within a match, so nested nodes of
  // the same type are found too.
  const inner = (root.content ?? []).flatMap(child => nodesOfType(child, type))
  return root.type === type ? [root, ...inner] : inner
}

/**
 * Puts nothing between paragraphs or cells: a row with `wide` and `b` gives `wideb`.
 */
export const textOf = (root: NodeJson): string =>
  root.text ?? (root.content ?? []).map(textOf).join('')

/**
 * Takes pixels and writes EMU, 9525 to a pixel.
 */
export const place = (x: number, y: number, width: number, height: number, attributes = '') =>
  `<a:xfrm ${attributes}><a:off x="${x * 9525}" y="${y * 9525}"/><a:ext cx="${width * 9525}" cy="${height * 9525}"/></a:xfrm>`

/** A shape with this text; `properties` stand in its `p:spPr`. */
export const shape = (properties: string, text = '', names = '') => `<p:sp>
  <p:nvSpPr><p:cNvPr id="2" name=""/><p:cNvSpPr/><p:nvPr>${names}</p:nvPr></p:nvSpPr>
  <p:spPr>${properties}</p:spPr>
  <p:txBody><a:bodyPr/>${text.startsWith('<') ? text : `<a:p><a:r><a:t>${text}</a:t></a:r></a:p>`}</p:txBody></p:sp>`
