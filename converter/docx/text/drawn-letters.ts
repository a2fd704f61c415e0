import { scriptSize } from '#common/text/engine-measures.ts'
import { round } from '../../round.ts'
import type { RunProperties } from '../styles/run-properties.ts'
import { sizeOf } from './run-font.ts'

import { scriptedSize } from './shared-marks.ts'

/** How large the letters of a run are drawn, and where. */
export interface DrawnLetters {
  /** pt */
  readonly size: number
  readonly raised: 'super' | 'sub' | undefined
}

/** Whether letters are small ones above the line or below it. */
export const scriptOf = ({ script }: RunProperties): DrawnLetters['raised'] =>
  script === 'baseline' ? undefined : script

/** `capitalShare` is how large capitals are that stand for the letters of a font without small ones. */
export function drawnLetters(run: RunProperties, capitalShare = 1): DrawnLetters {
  const size = sizeOf(run)
  const script = scriptOf(run)
  if (script) return { size: scriptedSize(size), raised: script }
  const raised = raisedAs(run, size)
  if (!raised) return { size: round(size * capitalShare), raised }
  // They keep their size, but the engine draws whatever is raised smaller than it is told.
  return { size: size / scriptSize, raised }
}

/** pt, and share of the letters' size; less than that is hardly seen, and the engine knows but one distance from the line */
const leastRaise = 2
const leastShare = 1 / 6

function raisedAs({ raise = 0 }: RunProperties, size: number): 'super' | 'sub' | undefined {
  if (Math.abs(raise) < Math.max(leastRaise, size * leastShare)) return undefined
  return raise > 0 ? 'super' : 'sub'
}
