// The second part of the PDF library reads the first from the global object, so the order matters.
import 'pdfjs-dist/legacy/build/pdf.mjs'

export {
  AnnotationLayerBuilder,
  DownloadManager,
  EventBus,
  FindState,
  GenericL10n,
  LinkTarget,
  PDFFindController,
  PDFLinkService,
  TextLayerBuilder,
} from 'pdfjs-dist/legacy/web/pdf_viewer.mjs'
