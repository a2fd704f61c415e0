import { onTestFinished } from 'vitest'
import { type DocEngineConfig, openDocument } from '#office/layout/viewer/doc-engine.ts'
import { presentationParts } from '../presentation-entry.ts'

/** A drawn presentation on the page, which goes with the test. */
export async function openSlides(config: DocEngineConfig = {}, parts = presentationParts) {
  const place = document.createElement('div')
  place.className = 'orli-o-slide-viewer'
  document.body.append(place)
  const view = openDocument(parts, { place, ...config })
  onTestFinished(() => {
    view.destroy()
    place.remove()
  })
  await view.nextTick()
  // What masters and layouts give is copied after the first drawing.
  await view.nextTick({ mode: 'task' })
  const slides = [...place.querySelectorAll<HTMLElement>('.orli-o-slide-slide')]
  return { view, slides }
}
