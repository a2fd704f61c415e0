import { i18nText } from '#om/strings/lookup.ts'
import type { ExternalOpener } from '../types/item-config.ts'

/** The texts of the openers that the viewer knows itself. */
const knownOpeners: ReadonlyMap<string, string> = new Map([
  ['Office', 'open_orli_office'],
  ['Vellumra', 'open_vellumra'],
  ['Reelwick', 'open_video'],
  ['Cinvora', 'open_cinvora'],
])

export function externalOpenerLabel({ id, text }: ExternalOpener): string {
  if (text) return text
  const key = knownOpeners.get(id)
  return key ? i18nText('toolbar', key) : ''
}
