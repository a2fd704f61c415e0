import { AnnotationEditorType, type PDFDocumentProxy } from 'pdfjs-dist'
import { EventBus, LinkTarget, PDFLinkService, PDFViewer } from 'pdfjs-dist/web/pdf_viewer.mjs'
import { getDocument } from '#common/pdf-library/library.ts'
import './preview.css'
import 'pdfjs-dist/web/pdf_viewer.css'
import { PageDrawing } from './page-drawing.ts'
import { ZoomControls } from './zoom-controls.ts'

/** Leaves a little of the background beside the first page at 100 %. */
const MARGIN_FACTOR = 0.95
/** The largest area for which Safari on phones draws a canvas */
const mostCanvasPixels = 4096 * 4096
/** The library names its modes only for itself. */
const textLayerOff = 0

const byId = (id: string) => document.getElementById(id) as HTMLDivElement
const container = byId('viewerContainer')
const zoomElements = {
  container,
  controls: byId('controls'),
  label: byId('zoom-ui'),
  zoomIn: byId('zoom-in'),
  zoomOut: byId('zoom-out'),
}
/** The build puts the library's data into the folder `pdf` beside `pages` (`tools/pdf-assets.mjs`). */
const dataUrl = (folder: string) => new URL(`../../pdf/${folder}/`, location.href).href

const file = new URLSearchParams(location.search).get('file')
if (file) start(file)
else {
  showError('Error: No PDF specified')
  throw new Error('No file specified')
}

function createViewer(eventBus: EventBus): PDFViewer {
  // A link in the file must not replace the page that shows it.
  const linkService = new PDFLinkService({ eventBus, externalLinkTarget: LinkTarget.BLANK })
  const viewer = new PDFViewer({
    container,
    viewer: byId('viewer'),
    eventBus,
    linkService,
    removePageBorders: true,
    textLayerMode: textLayerOff,
    annotationEditorMode: AnnotationEditorType.DISABLE,
    imageResourcesPath: dataUrl('images'),
    maxCanvasPixels: mostCanvasPixels,
  })
  linkService.setViewer(viewer)
  return viewer
}

function start(address: string): void {
  const eventBus = new EventBus()
  const viewer = createViewer(eventBus)
  /** The viewer scale that stands for 100 %; undefined until the pages are there. */
  let baseScale: number | undefined
  let drawing: PageDrawing | undefined
  const applyZoom = () => {
    if (baseScale === undefined) return
    viewer.currentScale = (baseScale * zoom.percent) / 100
    drawing?.drawNearbyPages()
  }
  const zoom = new ZoomControls(zoomElements, () => baseScale !== undefined, applyZoom)

  openFile(address)
    .then(pdf => {
      eventBus.on('pagesinit', () => {
        drawing = new PageDrawing(container, viewer, pdf, eventBus)
        baseScale = (container.clientWidth / viewer.getPageView(0).viewport.width) * MARGIN_FACTOR
        applyZoom()
      })
      viewer.setDocument(pdf)
      viewer.linkService.setDocument(pdf)
      // Without its first page the library shows nothing, and only the console says so.
      return pdf.getPage(1)
    })
    .catch((error: unknown) => {
      console.error('The PDF could not be loaded.', error)
      showError('Failed to load PDF')
    })
}

function openFile(address: string): Promise<PDFDocumentProxy> {
  return getDocument({
    url: address,
    isEvalSupported: false,
    cMapUrl: dataUrl('cmaps'),
    standardFontDataUrl: dataUrl('fonts'),
    wasmUrl: dataUrl('wasm'),
  }).promise
}

function showError(text: string): void {
  const box = byId('loadError')
  box.textContent = text
  box.classList.remove('hidden')
}
