import { readLineWidth, readPt } from '../lengths.ts'
import type { Properties } from '../properties.ts'
import { sideOf } from '../side-of.ts'

/**
 * The ground of a paragraph reaches beyond its text by its padding. Word files only have padding within a border, so a
 * paragraph without one gets a thin border in the colour of its ground.
 */
export function withGroundEdge(properties: Properties, ground: string | undefined): Properties {
  if (!ground) return properties
  const edges = ['top', 'left', 'bottom', 'right'].flatMap((side): [string, string][] => {
    const at = (name: string) => sideOf(properties, `fo:${name}`, side)
    const hasRoom = (readPt(at('padding')) ?? 0) > 0 && !readLineWidth(at('border') ?? 'none')
    return hasRoom ? [[`fo:border-${side}`, `0.1pt solid #${ground}`]] : []
  })
  return edges.length > 0 ? new Map([...properties, ...edges]) : properties
}
