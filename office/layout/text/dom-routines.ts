/** Routines of the page that spreadsheets need as well, to read pasted HTML and to print into a frame. */
export { createCanvasRenderingContext2D } from '#office/model/dom/canvas.ts'
export { HTML_ELEMENT_CATEGORIES } from '#office/model/dom/element-categories.ts'
export { extractCSSFontFaceRulesText, loadFontFaces } from '#office/model/dom/font-faces.ts'
