import { own } from '#common/own.ts'
import type { texts as english } from './tables/enu.ts'

/**
 * The kit's own texts in one language. Every language has the same sections and keys. In most of them a
 * few texts stay English, and that of `orlith_account_settings` is empty. `_OSNAME_` stands for the name
 * of the host's system; the kit doesn't know that name, and leaves the word as it is. Keys are fixed,
 * also where they mislead: `commit` is "Apply", and `apply` "OK".
 */
export type KitTexts = {
  readonly [S in keyof typeof english]: { readonly [K in keyof (typeof english)[S]]: string }
}

type LoadTable = () => Promise<{ readonly texts: KitTexts }>

/** One module a language, loaded when that language is first asked for. */
const textTables: Readonly<Record<string, LoadTable>> = {
  chs: () => import('./tables/chs.ts'),
  cht: () => import('./tables/cht.ts'),
  csy: () => import('./tables/csy.ts'),
  dan: () => import('./tables/dan.ts'),
  enu: () => import('./tables/enu.ts'),
  fre: () => import('./tables/fre.ts'),
  ger: () => import('./tables/ger.ts'),
  hun: () => import('./tables/hun.ts'),
  ita: () => import('./tables/ita.ts'),
  jpn: () => import('./tables/jpn.ts'),
  krn: () => import('./tables/krn.ts'),
  nld: () => import('./tables/nld.ts'),
  nor: () => import('./tables/nor.ts'),
  plk: () => import('./tables/plk.ts'),
  ptb: () => import('./tables/ptb.ts'),
  ptg: () => import('./tables/ptg.ts'),
  rus: () => import('./tables/rus.ts'),
  spn: () => import('./tables/spn.ts'),
  sve: () => import('./tables/sve.ts'),
  tha: () => import('./tables/tha.ts'),
  trk: () => import('./tables/trk.ts'),
}

export const languageCodes: readonly string[] = Object.keys(textTables)

/** English stands in for languages without a table. */
export async function loadKitTexts(code: string): Promise<KitTexts> {
  const load = own(textTables, code) ?? (() => import('./tables/enu.ts'))
  const { texts } = await load()
  return texts
}
