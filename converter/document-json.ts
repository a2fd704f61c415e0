import type { FileFontFace } from '#common/fonts/file-fonts.ts'
import type { StoredNode } from '#office/stored-nodes.ts'

/** What the document engine reads, each by the name that it has here. */
export type {
  StoredAttrs as AttrsJson,
  StoredColumnSection as ColumnSectionJson,
  StoredDrawing as DrawingJson,
  StoredEquation as EquationJson,
  StoredFootnoteLine as FootnoteLineJson,
  StoredFootnoteReference as FootnoteReferenceJson,
  StoredListLevel as ListLevelJson,
  StoredMark as MarkJson,
  StoredNode as NodeJson,
  StoredPageSection as PageSectionJson,
  StoredPageSetup as PageSetupJson,
  StoredReflection as ReflectionJson,
  StoredShadow as ShadowJson,
  StoredSlideAttrs as SlideAttrsJson,
  StoredTabStop as TabStopJson,
  StoredTransform as TransformJson,
  StoredWatermark as WatermarkJson,
} from '#office/stored-nodes.ts'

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
  /** a discussion; the engine also knows suggestions (1) */
  type: 0
  replies: CommentReplyJson[]
}

/** What a document or a presentation becomes. */
export interface DocumentPayload {
  content: { data: StoredNode }
  comment: { data: CommentJson[] }
  /** Data URLs by name. Only the first pages have them, which are shown while the rest is read. */
  pictures?: Record<string, string>
  /** rows of fonts that its texts have beside the usual ones (`font-table.ts`) */
  fontRows?: readonly string[]
  /** how wide the letters of its fonts are (`letters-of-fonts.ts`) */
  letterRows?: readonly string[]
  /** that the file brings along */
  fonts?: readonly FileFontFace[]
}
