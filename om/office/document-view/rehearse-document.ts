import { readJsonLines } from '#common/files/json-lines.ts'
import { runInSlices } from '#common/waiting/run-in-slices.ts'
import type { DocEngineConfig } from '#office/layout/viewer/doc-engine.ts'
import type { SpareTime } from '#om/shell/spare-time.ts'
import { appendUnseenPlace } from '../unseen-place.ts'
import { officeWorker } from '../worker-client.ts'
import { documentEngines } from './document-engines.ts'
import type { StoredPayload } from './document-reading.ts'

/** Drawing gives way after 4 ms, as a file may come at any time. */
const smallSlices = { draw: { progressiveStopThreshold: { preset: 'time', value: 4 } } } as const

/**
 * Has the worker read a small file, and draws it where nobody sees it: code takes twice as long when it runs for the
 * first time.
 */
export async function rehearseDocument(
  kind: keyof typeof documentEngines,
  spare: SpareTime,
): Promise<void> {
  const [engine, json] = await Promise.all([
    documentEngines[kind].loadEngine(),
    officeWorker.rehearse(kind),
  ])
  if (!json || !(await spare.rest())) return
  const { content } = (await readJsonLines(json, () => true)) as StoredPayload
  if (!content?.data) return
  engine.prepareMeasuring()
  const scripts = engine.createScripts()
  const pluginConfigs = { ...smallSlices, line_breaker: { scripts } }
  if (!(await spare.rest())) return
  const { doc } = await engine.prepareDocument({ doc: content.data })
  const root = await runInSlices(engine.readDocument(doc), () => !spare.isOver)
  if (root && (await spare.rest())) await drawUnseen(kind, { doc: root, pluginConfigs }, spare)
}

async function drawUnseen(
  kind: keyof typeof documentEngines,
  config: DocEngineConfig,
  spare: SpareTime,
): Promise<void> {
  const place = appendUnseenPlace({ width: 0, height: 0 })
  place.className = documentEngines[kind].viewClass
  const view = documentEngines[kind].createDocEngine({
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
    // A file that has come needs all the time: the view draws no more, and goes when the page has nothing else to do.
    if (spare.isOver) view.pauseFlush()
    await spare.rest()
    view.destroy()
    place.remove()
  }
}
