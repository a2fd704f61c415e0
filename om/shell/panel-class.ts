/**
 * The classes on the outer elements of panels and of the types' views, by which hosts find them. Some are of types that
 * have no view here, such as videos.
 */
export const PanelClass = {
  INFO_PANEL: 'om-info-panel',
  SEARCH_PANEL: 'om-search-panel',
  ACTION_PANEL: 'om-action-panel',
  FALLBACK_PANEL: 'om-fallback-panel',
  PASSWORD_DIALOG: 'om-password-dialog',
  MASK: 'om-mask',
  ARCHIVE_VIEW: 'om-archive-view',
  AUDIO_VIEW: 'om-audio-view',
  DOCX_VIEW: 'om-docx-view',
  IMAGE_VIEW: 'om-image-view',
  ODOC_VIEW: 'om-odoc-view',
  OSHEET_VIEW: 'om-osheet-view',
  OSLIDES_VIEW: 'om-oslides-view',
  PDF_VIEW: 'om-pdf-view',
  PPTX_VIEW: 'om-pptx-view',
  PSD_VIEW: 'om-psd-view',
  TEXT_VIEW: 'om-text-view',
  MARKDOWN_VIEW: 'om-markdown-view',
  VIDEO_VIEW: 'om-video-view',
  XLSX_VIEW: 'om-xlsx-view',
} as const
