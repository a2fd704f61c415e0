import { showsTitle, type TitleConfig } from '../config/title.ts'
import { cutName } from './cut-name.ts'
import { breakLines, getWidest, getWidestWord } from './measure-lines.ts'
import { toTextOptions } from './text-options.ts'

/** A title beside the plot area that isn't turned with its axis. */
export interface LevelTitle {
  /** in lines */
  readonly name: string
  /** px of the longest one */
  readonly width: number
}

/** Of the chart's width: it leaves the plot area most of it. */
const mostShare = 0.2
/** A word that is longer is broken. */
const mostWordShare = 0.35

export function getLevelTitle(title: TitleConfig, chartWidth: number): LevelTitle | undefined {
  if (!title.getIsLevel() || !showsTitle(title)) return undefined
  const style = toTextOptions(title.ensureTextStyle())
  const text = cutName(title.getText())
  const word = Math.min(getWidestWord([text], style), mostWordShare * chartWidth)
  const lines = breakLines(text, style, Math.ceil(Math.max(word, mostShare * chartWidth)))
  return { name: lines.map(line => line.trimEnd()).join('\n'), width: getWidest(lines, style) }
}
