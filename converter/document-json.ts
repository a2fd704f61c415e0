import type {
  StoredAttrs,
  StoredDrawing,
  StoredEquation,
  StoredMark,
  StoredNode,
} from '#office/stored-nodes.ts'

/** The JSON that the document engine reads: a tree of nodes by type name. */
export type NodeJson = StoredNode
export type MarkJson = StoredMark
export type AttrsJson = StoredAttrs
export type EquationJson = StoredEquation
/** The config of shapes, connectors and pictures. */
export type DrawingJson = StoredDrawing

export interface CommentReplyJson {
  id: string
  author: number | string
  authorName: string
  /** 0 open, 1 resolved */
  status: 0 | 1
  text: string
  /** ms */
  timestamp: number
  /** ms */
  lastModified: number
}

export interface CommentJson extends CommentReplyJson {
  type: 0
  replies: CommentReplyJson[]
}

/** What a document or a presentation becomes. */
export interface DocumentPayload {
  content: { data: NodeJson }
  comment: { data: CommentJson[] }
  /** by name, the data URLs of those in a beginning that is shown while the rest is read */
  pictures?: Record<string, string>
}
