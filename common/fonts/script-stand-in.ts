import { measureFirst, type StandIn } from './device-fonts.ts'
import type { OtherScript } from './font-figures.ts'
import { scripts } from './other-scripts.ts'

const standIns = new Map<string, StandIn | undefined>()

/** The device's font for letters of a script that are drawn in place of another font's. Undefined where it has none. */
export function findScriptFont(
  script: OtherScript,
  hasSerifs: boolean,
  weight: 'normal' | 'bold',
  featureSettings = 'normal',
): StandIn | undefined {
  const key = `${script} ${hasSerifs} ${weight} ${featureSettings}`
  if (!standIns.has(key)) {
    const names = listSources(script, hasSerifs, weight)
    standIns.set(key, measureFirst(names, scripts[script].sample, { featureSettings }))
  }
  return standIns.get(key)
}

function listSources(
  script: OtherScript,
  hasSerifs: boolean,
  weight: 'normal' | 'bold',
): readonly string[] {
  const { sans, serif } = scripts[script]
  if (!hasSerifs || !serif) return sans[weight]
  if (weight === 'normal') return [...serif.normal, ...sans.normal]
  // Bold letters have serifs if the normal ones that the device has do.
  const normal = findScriptFont(script, true, 'normal')
  return normal && serif.normal.includes(normal.source) ? serif.bold : sans.bold
}
