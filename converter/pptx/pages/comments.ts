import { pushTo } from '#common/push-to.ts'
import type { OfficePackage } from '../../container/office-package.ts'
import type { CommentJson, CommentReplyJson } from '../../document-json.ts'
import { localChild, localName } from '../../xml/local-name.ts'
import { elements, ownText, type XmlElement } from '../../xml/xml-element.ts'

/** The comments of a slide, with the ids by which the engine marks what they are about. */
export interface SlideComments {
  readonly json: readonly CommentJson[]
  /** of those on the slide as a whole */
  readonly onSlide: readonly string[]
  /** by the file's id of a shape, of those on it */
  readonly onShapes: ReadonlyMap<string, readonly string[]>
}

/** on a slide, where nobody could tell more of them apart */
const mostComments = 2000

/**
 * Reads the comments of a deck's slides. Older files list them by their place on the slide, newer ones by
 * the shape that they speak of, with their answers inside them.
 */
export class DeckComments {
  readonly #file: OfficePackage
  /** the names of authors, by the ids that comments have for them */
  readonly #authors: ReadonlyMap<string, string>

  constructor(file: OfficePackage) {
    this.#file = file
    const lists = [...file.relationshipsOf(file.mainPart).values()]
      .filter(({ type, external }) => /^(?:commentA|a)uthors$/.test(type) && !external)
      .flatMap(({ target }) => elementsOf(file.readXml(target)))
    this.#authors = new Map(
      lists.map(({ attributes }) => [attributes.id ?? '', attributes.name ?? '']),
    )
  }

  readFor(slidePart: string): SlideComments {
    const found = [...this.#file.relationshipsOf(slidePart).values()]
      .filter(({ type, external }) => type === 'comments' && !external)
      .flatMap(({ target }) => elementsOf(this.#file.readXml(target)))
      .slice(0, mostComments)
    const json: CommentJson[] = []
    const onSlide: string[] = []
    const onShapes = new Map<string, string[]>()
    const byNumber = new Map<string, CommentJson>()
    for (const element of found) {
      const comment = this.#read(element, slidePart)
      const parent = byNumber.get(parentNumber(element) ?? '')
      if (parent) {
        parent.replies.push(comment)
        // An answer to this one belongs to the same comment.
        byNumber.set(numberOf(element.attributes), parent)
        continue
      }
      const replies = elementsOf(localChild(element, 'replyLst'))
      const whole: CommentJson = {
        ...comment,
        type: 0,
        replies: replies.map(reply => this.#read(reply, slidePart)),
      }
      json.push(whole)
      byNumber.set(numberOf(element.attributes), whole)
      const shape = shapeOf(element)
      if (shape === undefined) onSlide.push(whole.id)
      else pushTo(onShapes, shape, whole.id)
    }
    return { json, onSlide, onShapes }
  }

  #read(element: XmlElement, slidePart: string): CommentReplyJson {
    const { id, authorId = '', status, dt, created } = element.attributes
    const time = Date.parse(created ?? dt ?? '') || 0
    const author = this.#authors.get(authorId) ?? ''
    return {
      // Older files count the comments of each author, in some of them anew on each slide.
      id: id ?? `${slidePart} ${numberOf(element.attributes)}`,
      author,
      authorName: author,
      status: status === 'resolved' || status === 'closed' ? 1 : 0,
      text: textOf(element),
      timestamp: time,
      lastModified: time,
    }
  }
}

const elementsOf = (parent: XmlElement | undefined) => (parent ? elements(parent) : [])

const numberOf = ({ authorId = '', idx = '' }: XmlElement['attributes']) => `${authorId}-${idx}`

/**
 * The number of the comment that this one answers. Only older files have it: they list answers beside the comments, newer ones
 * inside them (`replyLst`).
 */
function parentNumber(comment: XmlElement): string | undefined {
  for (const extension of elementsOf(localChild(comment, 'extLst'))) {
    const parent = localChild(localChild(extension, 'threadingInfo'), 'parentCm')
    if (parent) return numberOf(parent.attributes)
  }
  return undefined
}

/** A list of monikers leads from the document over the slide to the shape, or to a text in it. */
function shapeOf(comment: XmlElement): string | undefined {
  const path = elements(comment).find(child => /^(?:de|tx)MkLst$/.test(localName(child)))
  const shapes = elementsOf(path).filter(child =>
    /^(?:sp|pic|cxnSp|grpSp|graphicFrame)Mk$/.test(localName(child)),
  )
  return shapes.at(-1)?.attributes.id
}

function textOf(comment: XmlElement): string {
  const plain = localChild(comment, 'text')
  if (plain) return ownText(plain)
  return elementsOf(localChild(comment, 'txBody'))
    .filter(child => localName(child) === 'p')
    .map(paragraph =>
      elements(paragraph)
        .map(run => ownText(localChild(run, 't') ?? emptyText))
        .join(''),
    )
    .join('\n')
}

const emptyText: XmlElement = { name: '', attributes: {}, children: [] }
