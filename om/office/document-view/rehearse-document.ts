import { readJsonLines } from '#common/files/json-lines.ts'
import { runInSlices } from '#common/waiting/run-in-slices.ts'
import type { DocEngineConfig } from '#office/layout/viewer/doc-engine.ts'
import type { SpareTime } from '#om/shell/spare-time.ts'
import { officeWorker } from '../worker-client.ts'
import type { StoredPayload } from './doc-engine-view-handler.ts'

/** Laid out like any page, but nobody sees, hears or reaches it, and nothing around it moves. */
const unseen =
  'position: fixed; inset: 0 auto auto 0; width: 0; height: 0; contain: strict; visibility: hidden'

const engines = {
  docx: {
    load: () => import('#office/layout/viewer/document-entry.ts'),
    open: (config: DocEngineConfig) => globalThis.Vellumra.createDocEngine(config),
    viewClass: 'orli-om-odoc-view orli-o-doc-viewer',
  },
  pptx: {
    load: () => import('#office/presentation/viewer/presentation-entry.ts'),
    open: (config: DocEngineConfig) => globalThis.PresentationViewer.createDocEngine(config),
    viewClass: 'orli-om-oslides-view orli-o-slide-viewer',
  },
}

type DocumentKind = keyof typeof engines

/** ms. A file may come at any time. */
const smallSlices = { draw: { progressiveStopThreshold: { preset: 'time', value: 4 } } }

/**
 * Has the worker read a small file, and draws it where nobody sees it: code takes twice as long when it runs for the
 * first time.
 */
export async function rehearseDocument(kind: DocumentKind, spare: SpareTime): Promise<void> {
  const [engine, json] = await Promise.all([engines[kind].load(), officeWorker.rehearse(kind)])
  if (!json || !(await spare.rest())) return
  const { content } = (await readJsonLines(json, () => true)) as StoredPayload
  if (!content?.data) return
  engine.prepareMeasuring()
  const scripts = engine.createScripts()
  const pluginConfigs = { ...smallSlices, line_breaker: { scripts } }
  if (!(await spare.rest())) return
  const { doc } = await engine.prepareDocument({ doc: content.data })
  const text = await runInSlices(engine.readDocument(doc), () => !spare.isOver)
  if (text && (await spare.rest())) await drawUnseen(kind, { doc: text, pluginConfigs }, spare)
}

async function drawUnseen(
  kind: DocumentKind,
  config: DocEngineConfig,
  spare: SpareTime,
): Promise<void> {
  const place = document.createElement('div')
  place.className = engines[kind].viewClass
  place.style.cssText = unseen
  place.inert = true
  document.body.append(place)
  const view = engines[kind].open({
    ...config,
    place,
    pluginConfigs: {
      ...config.pluginConfigs,
      scroll: { defaultScrollerInfo: { dom: place, threshold: 0, margin: 0 } },
    },
  })
  try {
    view.ensureOperation().progressiveFlush = true
    await Promise.race([view.nextTick(), spare.over])
  } finally {
    if (spare.isOver) view.pauseFlush()
    await spare.rest()
    view.destroy()
    place.remove()
  }
}
