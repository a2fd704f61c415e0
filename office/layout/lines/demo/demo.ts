/*
 * Draws the sample paragraphs and lists in the page's `main`. The `#boxes` control only toggles a
 * class there, so the lines aren't broken again.
 */
import { EditorView } from '#office/view/core/view/editor-view.ts'
import { linePlugins, linesDocument } from '../testing/line-view.ts'
import { sampleLists, sampleParagraphs } from './sample-paragraphs.ts'

const place = document.querySelector('main')!
const view = new EditorView({
  doc: linesDocument(sampleParagraphs, sampleLists),
  mode: 'viewer',
  place,
  plugins: linePlugins,
})
view.flush()

document.querySelector('#boxes')!.addEventListener('change', event => {
  place.classList.toggle('boxes', (event.target as HTMLInputElement).checked)
})
