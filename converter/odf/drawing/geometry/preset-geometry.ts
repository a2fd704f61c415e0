import { getPresetShape } from '#office/drawing/presets/preset-shapes.ts'
import { shareUnit } from '../../../drawing/units.ts'
import { makeElement } from '../../../xml/make-element.ts'
import type { XmlElement } from '../../../xml/xml-element.ts'

/** Shapes that modern files know too, where nothing is to be said of them but their name. */
const presets: ReadonlyMap<string, string> = new Map([
  ['rectangle', 'rect'],
  ['ellipse', 'ellipse'],
  ['circle', 'ellipse'],
  ['diamond', 'diamond'],
  ['right-triangle', 'rtTriangle'],
  ['flowchart-process', 'flowChartProcess'],
  ['flowchart-decision', 'flowChartDecision'],
  ['flowchart-terminator', 'flowChartTerminator'],
  ['flowchart-document', 'flowChartDocument'],
  ['flowchart-predefined-process', 'flowChartPredefinedProcess'],
  ['flowchart-connector', 'flowChartConnector'],
  ['heart', 'heart'],
])

/** Shapes whose one changeable length is a share of 21600 in OpenDocument and of 100000 in modern files. */
const adjustedPresets: ReadonlyMap<string, string> = new Map([
  ['round-rectangle', 'roundRect'],
  ['isosceles-triangle', 'triangle'],
])
export const usualSpace = 21_600
/** of `usualSpace`, at the corners of a round rectangle that doesn't say it */
const usualRadius = 3600

export const presetGeometry = (
  name: string,
  adjusts: Readonly<Record<string, number>> = {},
): XmlElement =>
  makeElement('a:prstGeom', { prst: name }, [
    makeElement(
      'a:avLst',
      {},
      Object.entries(adjusts).map(([name, value]) =>
        makeElement('a:gd', { name, fmla: `val ${Math.round(value)}` }),
      ),
    ),
  ])

export function findPreset(type: string, modifiers: readonly number[]): XmlElement | undefined {
  const plain = presets.get(type)
  if (plain) return presetGeometry(plain)
  const adjusted = adjustedPresets.get(type)
  if (!adjusted) return undefined
  const usual = adjusted === 'triangle' ? usualSpace / 2 : usualRadius
  const share = (modifiers[0] ?? usual) / usualSpace
  return presetGeometry(adjusted, { adj: share * shareUnit })
}

/** Shapes that came from a modern file keep its names and values. */
export function findModernPreset(
  type: string,
  modifiers: readonly number[],
): XmlElement | undefined {
  const modern = /^ooxml-(\w+)$/.exec(type)?.[1]
  if (!modern) return undefined
  const names = getPresetShape(modern)?.getAdjustValueNames() ?? []
  const adjusts = names.slice(0, modifiers.length).map((name, at) => [name, modifiers[at]!])
  return presetGeometry(modern, Object.fromEntries(adjusts))
}
