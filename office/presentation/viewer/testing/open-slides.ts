import { onTestFinished } from 'vitest'
import type { DocEngineConfig } from '#office/layout/viewer/doc-engine.ts'
import '../presentation-entry.ts'

/** A drawn presentation on the page, which goes with the test. */
export async function openSlides(config: DocEngineConfig = {}) {
  const place = document.createElement('div')
  place.className = 'orli-o-slide-viewer'
  document.body.append(place)
  const view = globalThis.PresentationViewer.createDocEngine({ place, ...config })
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
