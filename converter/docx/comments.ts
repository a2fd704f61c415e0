import type { OfficePackage } from '../container/office-package.ts'
import type { CommentJson, CommentReplyJson, MarkJson } from '../document-json.ts'
import { childrenNamed, elements, ownText, type XmlElement } from '../xml/xml-element.ts'
import { isOff } from './property-values.ts'

/** Comments about one text. Its mark names each of them, so comments that never end would fill the memory. */
const mostAtOnce = 100

/** The file's comments, and which of them are about the text that is being read. */
export class Comments {
  readonly json: readonly CommentJson[]
  /** By the file's id of a comment or reply, the id of the comment that is shown. */
  readonly #shown: ReadonlyMap<string, string>
  readonly #anchored = new Set<string>()
  readonly #open = new Set<string>()
  #openMark: MarkJson | undefined

  constructor(json: readonly CommentJson[], shown: ReadonlyMap<string, string>) {
    this.json = json
    this.#shown = shown
  }

  /** The mark for the text that is read now. */
  get openMark(): MarkJson | undefined {
    return this.#openMark
  }

  begin(id: string | undefined): void {
    const shown = this.#shown.get(id ?? '')
    if (!shown || this.#open.size === mostAtOnce) return
    this.#anchored.add(shown)
    this.#open.add(shown)
    this.#openMark = trackingMark(this.#open)
  }

  end(id: string | undefined): void {
    const shown = this.#shown.get(id ?? '')
    if (shown && this.#open.delete(shown)) this.#openMark = trackingMark(this.#open)
  }

  /** For a reference to a comment that names no text: it is about the place where the reference stands. */
  markOfUnanchored(id: string | undefined): MarkJson | undefined {
    const shown = this.#shown.get(id ?? '')
    if (!shown || this.#anchored.has(shown)) return undefined
    this.#anchored.add(shown)
    return trackingMark(new Set([shown, ...this.#open]))
  }
}

function trackingMark(ids: ReadonlySet<string>): MarkJson | undefined {
  return ids.size > 0 ? { _: 'tracking', id: [...ids] } : undefined
}

interface Thread {
  readonly parent?: string
  readonly isResolved: boolean
}

/** `parts` are those beside the document, by type. Answers and states of comments stand in a part of their own. */
export function readComments(file: OfficePackage, parts: ReadonlyMap<string, string>): Comments {
  const part = parts.get('comments')
  const root = part === undefined ? undefined : file.readXml(part)
  const threads = readThreads(file, parts.get('commentsExtended'))

  /** by its own last paragraph, and those of its answers */
  const byParagraph = new Map<string, CommentJson>()
  const shown = new Map<string, string>()
  const comments: CommentJson[] = []
  for (const element of childrenNamed(root, 'w:comment')) {
    const fileId = element.attributes['w:id'] ?? ''
    // Answers and states name a comment by its last paragraph.
    const paragraph = childrenNamed(element, 'w:p').at(-1)?.attributes['w14:paraId'] ?? ''
    const thread = threads.get(paragraph)
    const comment = readComment(element, thread?.isResolved ?? false)
    const parent = byParagraph.get(thread?.parent ?? '')
    if (parent) {
      parent.replies.push(comment)
      shown.set(fileId, parent.id)
      // Some programs let people answer an answer, which belongs to the same comment.
      if (paragraph) byParagraph.set(paragraph, parent)
    } else {
      const whole: CommentJson = { ...comment, type: 0, replies: [] }
      comments.push(whole)
      if (paragraph) byParagraph.set(paragraph, whole)
      shown.set(fileId, whole.id)
    }
  }
  return new Comments(comments, shown)
}

function readThreads(file: OfficePackage, part: string | undefined): ReadonlyMap<string, Thread> {
  const threads = new Map<string, Thread>()
  const root = part === undefined ? undefined : file.readXml(part)
  for (const { attributes } of childrenNamed(root, 'w15:commentEx')) {
    const done = attributes['w15:done']
    threads.set(attributes['w15:paraId'] ?? '', {
      parent: attributes['w15:paraIdParent'],
      isResolved: done !== undefined && !isOff(done),
    })
  }
  return threads
}

function readComment(element: XmlElement, isResolved: boolean): CommentReplyJson {
  const { attributes } = element
  const time = Date.parse(attributes['w:date'] ?? '')
  const author = attributes['w:author'] ?? attributes['w:initials'] ?? ''
  return {
    id: `comment-${attributes['w:id'] ?? ''}`,
    author,
    authorName: author,
    status: isResolved ? 1 : 0,
    text: childrenNamed(element, 'w:p').map(plainText).join('\n'),
    timestamp: Number.isNaN(time) ? 0 : time,
    lastModified: Number.isNaN(time) ? 0 : time,
  }
}

function plainText(element: XmlElement): string {
  if (element.name === 'w:t') return ownText(element)
  if (element.name === 'w:tab') return '\t'
  if (element.name === 'w:br') return '\n'
  return element.name === 'w:del' ? '' : elements(element).map(plainText).join('')
}
