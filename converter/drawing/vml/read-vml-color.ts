import { readPlainColor } from '../color/read-color.ts'

/** Files add the number of a system colour in brackets: "#4f81bd [3204]". */
export function readVmlColor(text: string | undefined, missing: string): string {
  const [name = ''] = (text ?? '').trim().split(/\s+/)
  if (/^window$|^buttonHighlight$/i.test(name)) return '#ffffff'
  return readPlainColor(name.replace(/^#/, '')) ?? readPlainColor(name) ?? missing
}
