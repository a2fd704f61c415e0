/**
 * The family a file belongs to. It decides which module shows the file (`type-modules.ts`). Families without a module,
 * such as pictures and videos, have settings and icons, but no preview.
 */
export const ItemType = {
  IMG: 'img',
  PSD: 'psd',
  TEXT: 'text',
  MARKDOWN: 'markdown',
  ARCHIVE: 'archive',
  PDF: 'pdf',
  XLSX: 'xlsx',
  DOCX: 'docx',
  PPTX: 'pptx',
  OSHEET: 'osheet',
  ODOC: 'odoc',
  OSLIDE: 'oslide',
  AUDIO: 'audio',
  VIDEO: 'video',
  FOLDER: 'folder',
  UNSUPPORT: 'unsupport',
} as const

export type ItemType = (typeof ItemType)[keyof typeof ItemType]
