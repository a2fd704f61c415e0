import { readPackedDate } from '../../packed-date.ts'

/** What is said of a comment before and in its text. */
export interface Comment {
  id: string
  author?: string
  date?: string | undefined
}

type AddPart = (comment: Comment, text: string) => void

/** The groups that say something of a comment, and what becomes of their text. */
export const commentParts: ReadonlyMap<string, AddPart> = new Map([
  [
    'atnauthor',
    (comment, text) => {
      comment.author = text
    },
  ],
  [
    'atnref',
    (comment, text) => {
      comment.id = text
    },
  ],
  [
    'atndate',
    (comment, text) => {
      comment.date = readPackedDate(Number(text) || 0)
    },
  ],
])
