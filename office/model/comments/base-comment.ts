/** What comments and replies are made from. Times are in ms since 1970. */
export interface CommentFields {
  readonly id: string
  /** the author's number; older documents have only a name */
  readonly author?: number | string | null
  readonly authorName?: string | null
  readonly status: number
  readonly text?: string | null
  readonly timestamp?: number | null
  readonly lastModified?: number | null
}

export interface BaseCommentJson extends CommentFields {
  readonly author: number
  readonly authorName?: string
  readonly text: string
  readonly timestamp: number
  readonly lastModified: number
}

export interface TextEdit {
  readonly text: string
  readonly lastModified: number
}

/** Someone who isn't signed in: the author of everything, as far as permissions go. */
const localUser = 0

/** Of comments: open or resolved. Replies may be ordinary, or mark where that changed. */
export const commentStatus = { open: 0, resolved: 1, reopened: 2 } as const

/** What a comment and a reply to it have in common. Records never change; a change makes a new one. */
export abstract class BaseComment {
  readonly id: string
  readonly author: number
  readonly authorName: string
  readonly status: number
  readonly text: string
  readonly timestamp: number
  readonly lastModified: number

  constructor(fields: CommentFields) {
    const { author, authorName, status } = fields
    // A stored comment may lack it, whatever its type says.
    if (status == null) throw new Error('not given a status')
    this.id = fields.id
    this.author = typeof author === 'number' ? author : localUser
    this.authorName = authorName || (typeof author === 'string' ? author : '')
    this.status = status
    this.text = fields.text ?? ''
    this.timestamp = fields.timestamp ?? 0
    this.lastModified = fields.lastModified ?? 0
  }

  static fromJSON(_json: CommentFields): BaseComment {
    throw new Error('BaseComment is not constructable.')
  }

  get isOpened(): boolean {
    return this.status === commentStatus.open
  }

  get isResolved(): boolean {
    return this.status === commentStatus.resolved
  }

  isAuthor(uid: number): boolean {
    return uid === localUser || uid === this.author
  }

  /** Everything that a copy needs. */
  toObject(): CommentFields {
    return this.toJSON()
  }

  copy(changes: object): this {
    return Reflect.construct(this.constructor, [{ ...this.toObject(), ...changes }])
  }

  editText({ text, lastModified }: TextEdit): this {
    if (!text) throw new Error('empty string is not allowed')
    return this.copy({ text, lastModified })
  }

  toJSON(): BaseCommentJson {
    const { id, author, authorName, status, text, timestamp, lastModified } = this
    return {
      id,
      author,
      ...(authorName && { authorName }),
      status,
      text,
      timestamp,
      lastModified,
    }
  }
}
