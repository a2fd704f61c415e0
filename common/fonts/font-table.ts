import { BoundedCache } from '../bounded-cache.ts'
import { fileFonts } from './file-fonts.ts'
import { boldCut, readFontName, withoutSpaces } from './font-names.ts'

/** Of fonts with letters. Narrow ones are sans-serif. */
export type LetterKind = 'sans' | 'serif' | 'mono' | 'narrow'

/** Fonts of signs draw them in the places of letters. */
export type FontKind = LetterKind | 'signs'

/** The browser's own fonts of each kind. */
export const genericFamilies: Readonly<Record<FontKind, string>> = {
  sans: 'sans-serif',
  narrow: 'sans-serif',
  signs: 'sans-serif',
  serif: 'serif',
  mono: 'monospace',
}

/** What a reader without the font must know of it. In 1/1000 of the font's size. */
export interface FontFigures {
  readonly kind: FontKind
  /** in which its usual letters are, see `boldCut` */
  readonly cut: number
  /** of a line above and below the baseline, and between two lines */
  readonly ascent: number
  readonly descent: number
  readonly gap: number
  /** of a letter in English texts, by the cut that is asked for; 0 for signs */
  readonly widths: readonly number[]
  /** of a letter in texts in capitals, where these are much narrower than those of other fonts that are as wide */
  readonly capitals?: number
}

/**
 * By names in lower case: kind, ascent, descent, gap, widths (normal, bold, italic and both), and behind a line that of
 * capitals. A star stands for a font whose usual letters are as strong as bold ones of others. Those without figures for
 * their bold or italic cut have none: browsers make them of the normal one. Other cuts are known by their family's
 * (`font-names.ts`) and have a row where they are wider or narrower than these. Nobody publishes figures for the condensed
 * Rockwell and Tw Cen MT: theirs are estimated by those of other such fonts.
 */
const table = `
  anton: narrow* 1176 329 0 408
  aptos: sans 939 282 0 445 468 445 468
  aptos display: sans 939 282 0 430 455 430 455
  aptos narrow: narrow 939 282 0 391 412 391 412
  archivo: sans 878 210 0 444 476 445 477
  archivo narrow: narrow 1035 312 0 371 398 371 398
  arial, albany, arimo, freesans, helvetica, liberation sans, microsoft sans serif: sans 905 212 33 456 483 457 483
  arial black: sans* 1100 310 0 560
  arial narrow, liberation sans narrow: narrow 936 212 0 374 396 374 396
  arial unicode ms: sans 1069 271 0 456
  barlow: sans 1000 200 0 430 444 420 433 / 526
  barlow condensed: narrow 1000 200 0 344 368 334 357
  barlow semi condensed: narrow 1000 200 0 389 409 379 398
  baskerville: serif 900 244 0 412 460 385 433
  bebas neue: narrow* 900 300 0 341 / 343
  book antiqua: serif 923 283 41 453 467 415 460 / 603
  bookman old style: serif 933 234 0 502 534 493 541 / 629
  calibri, carlito: sans 952 269 0 414 424 413 424 / 485
  caladea: serif 950 222 0 413 450 405 445
  cambria, cambria math: serif 950 222 0 431 460 421 451 / 527
  candara: sans 952 269 0 439 462 433 458
  century, century schoolbook: serif 985 215 0 474 526 466 515
  century gothic: sans 1006 220 0 491 491 491 490 / 552
  comic sans ms: sans 1102 291 0 481 521 481 521
  consolas: mono 920 251 0 550
  constantia: serif 952 269 0 444 474 430 462
  corbel: sans 952 269 0 438 456 428 449
  courier new, courier, cousine, cumberland, liberation mono: mono 833 300 0 600
  dejavu sans, bitstream vera sans: sans 928 236 0 516 580 516 579
  dejavu sans mono: mono 928 236 0 602
  dejavu serif: serif 939 236 0 525 576 525 576
  dm sans: sans 992 310 0 470 497 473 499
  eb garamond: serif 1007 298 0 388 428 379 433
  exo 2: sans 999 201 0 459 478 460 480
  fira sans: sans 935 265 0 462 463 457 456
  fira sans condensed: narrow 935 265 0 416 422 415 416
  fjalla one: narrow* 1009 248 0 393
  franklin gothic book, franklin gothic: sans 910 223 0 433 / 545
  franklin gothic medium: sans 910 223 0 444 / 559
  garamond: serif 862 263 0 387 430 340 395
  georgia, gelasio: serif 917 219 0 450 523 458 533 / 594
  gill sans mt, gill sans: sans 918 231 0 429 476 402 453
  helvetica neue: sans 952 213 28 454 484 452 485
  helvetica neue light: sans 967 213 29 437 484 437 485
  ibm plex sans: sans 1025 275 0 455 477 448 464
  ibm plex sans condensed: narrow 1025 275 0 411 432 407 424
  impact: sans* 1009 210 0 402
  inconsolata: mono 859 190 0 500
  inter: sans 969 241 0 482 496 484 500
  josefin sans: sans 750 250 0 460 489 459 486
  khmer os: sans 1270 732 0 459
  khmer os battambang, khmer os content, khmer os siemreap, khmer os system, khmer os muol light: sans 1221 586 0 459
  khmer os bokor, khmer os fasthand, khmer os freehand, khmer os metal chrieng, khmer os muol pali: sans 1465 781 0 459
  khmer os muol: sans 1367 684 0 459
  lato: sans 987 213 0 449 453 424 429 / 564
  league gothic: narrow* 968 233 0 266
  libre baskerville: serif 970 270 0 522 535 470 496
  libre franklin: sans 966 246 0 471 487 471 487 / 592
  lora: serif 1006 274 0 472 486 459 466
  lucida console, lucida sans typewriter: mono 789 211 0 602
  lucida grande, lucida sans: sans 967 211 0 496 527
  lucida sans unicode: sans 1097 440 0 496
  merriweather: serif 984 273 0 489 503 460 468
  montserrat: sans 968 251 0 507 534 513 538 / 619
  myriad pro: sans 952 248 0 430 455 412 439
  nimbus sans l, nimbus sans: sans 729 271 0 456 483 457 483
  noto sans: sans 1069 293 0 476 506 449 479 / 560
  noto serif: serif 1069 293 0 483 509 471 512
  nunito, nunito sans: sans 1011 353 0 456 474 456 474
  open sans: sans 1069 293 0 473 507 448 481 / 560
  open sans condensed: narrow 1069 293 0 326 402 299 402
  opensymbol, starsymbol: signs 693 216 150
  oswald: narrow 1193 289 0 366 414 / 430
  palatino linotype, palatino: serif 1050 283 17 453 467 415 460 / 603
  playfair display: serif 1082 251 0 456 467 433 460
  poppins: sans 1050 350 100 504 519 509 522 / 547
  pt sans: sans 1018 276 0 435 435 412 414
  pt sans narrow: narrow 1018 276 0 350 361
  pt serif: serif 1039 286 0 452 488 430 461
  quicksand: sans 1000 250 0 469 493
  raleway: sans 940 234 0 467 485 452 472 / 582
  roboto: sans 928 244 0 451 457 438 445 / 552
  roboto condensed: narrow 928 244 0 400 407 390 396
  roboto mono: mono 1048 271 0 600
  roboto slab: serif 1048 271 0 479 485
  rockwell: serif 888 286 0 458 503 458 503
  rockwell condensed: narrow 888 286 0 311 342
  rubik: sans 935 250 0 472 506 474 508
  segoe ui: sans 1079 251 0 447 479 437 477 / 539
  segoe ui black: sans* 1079 251 0 503 503 501 501
  segoe ui light: sans 1079 251 0 423 479 416 477
  segoe ui semibold: sans* 1079 251 0 461 479 456 477
  segoe ui semilight: sans 1079 251 0 435 479 425 477
  source code pro: mono 984 273 0 600
  source sans pro, source sans 3: sans 984 273 0 421 447 411 434
  source serif pro, source serif 4: serif 1036 335 0 483 498 445 482
  symbol, euclid symbol, mt symbol: signs 1005 220 0
  tahoma: sans 1000 207 0 451 514 / 550
  times new roman, liberation serif, thorndale, times, tinos: serif 891 216 42 416 439 413 425
  titillium web: sans 1133 388 0 425 439 399 411
  trebuchet ms: sans 939 222 0 460 481 464 489 / 528
  tw cen mt: sans 862 229 0 415 446
  tw cen mt condensed: narrow 862 229 0 282 303
  ubuntu: sans 932 189 28 459 484 444 472
  ubuntu condensed: narrow 932 189 28 373
  verdana: sans 1005 210 0 516 576 516 576 / 615
  wingdings, wingdings 2, wingdings 3, webdings, monotype sorts, dingbats, zapf dingbats, itc zapf dingbats, fences, mt extra, euclid extra: signs 899 211 0
  work sans: sans 930 243 0 503 506 497 505
  zilla slab: serif 944 256 0 438 447 411 416
`

/** by their names as `withoutSpaces` writes them */
const fonts = new Map<string, FontFigures>()
/** all names of a font, by each of them */
const families = new Map<string, readonly string[]>()
for (const row of table.trim().split('\n')) readRow(row)

function readRow(row: string): void {
  const [names = '', figures = ''] = row.split(':')
  const [usual = '', capitals] = figures.split('/')
  const [kind = '', ...numbers] = usual.trim().split(' ')
  const [ascent = 0, descent = 0, gap = 0, normal = 0, bold = normal, italic = normal] =
    numbers.map(Number)
  const isHeavy = kind.endsWith('*')
  const font: FontFigures = {
    kind: kind.replace('*', '') as FontKind,
    cut: isHeavy ? boldCut : 0,
    ascent,
    descent,
    gap,
    widths: [normal, bold, italic, Number(numbers[6] ?? bold)],
    ...(capitals && { capitals: Number(capitals) }),
  }
  const family = names.split(',').map(name => name.trim())
  for (const name of family) {
    fonts.set(withoutSpaces(name), font)
    families.set(withoutSpaces(name), family)
  }
}

/** Gives the row of a rarer font. Undefined until somebody has needed one. */
let findRareRow: ((key: string) => string | undefined) | undefined
/** Nothing is known of these yet. */
const missing = new Set<string>()
/** Enough to tell whether any of them is a font of Latin letters */
const mostMissing = 100
const rareRows: string[] = []

/** The fonts that nothing is known of, until there is the table of rarer ones (`rare-fonts.ts`). */
export const missingFonts: Iterable<string> = missing

/** From here on, rarer fonts are known as well. */
export function useRareFonts(findRow: (key: string) => string | undefined): void {
  findRareRow = findRow
  missing.clear()
}

export const knowsRareFonts = (): boolean => findRareRow !== undefined

/** Rows of the rarer fonts that this worker has met: the page needs the same. */
export const metRareRows = (): readonly string[] => rareRows

/** Takes rows that another thread has met. Whether there are new ones. */
export function addRows(rows: readonly string[]): boolean {
  const added = rows.filter(row => !fonts.has(withoutSpaces(/^[^,:]*/.exec(row.trim())![0])))
  for (const row of added) readRow(row)
  return added.length > 0
}

function meetRareFont(key: string): boolean {
  const row = findRareRow?.(key)
  if (!row) return false
  rareRows.push(row)
  readRow(row)
  return true
}

type FoundName = ReturnType<typeof readFontName>

/** Every run of a text asks for its font. */
const foundNames = new BoundedCache<string, NonNullable<FoundName>>(1000)

function readName(name: string): FoundName {
  const known = foundNames.get(name)
  if (known) return known
  const found =
    readFontName(name, key => fonts.has(key)) ??
    (findRareRow && readFontName(name, key => fonts.has(key) || meetRareFont(key)))
  if (found) foundNames.set(name, found)
  else if (!findRareRow && missing.size < mostMissing) missing.add(name)
  return found
}

/** One key for all ways to write a font's name and for most of its cuts. */
export const fontKey = (name: string): string => readName(name)?.family ?? withoutSpaces(name)

/** Made to take the place of others, and no longer quite as wide. */
const successors: ReadonlyMap<string, string> = new Map([
  ['cambria', 'Caladea'],
  ['cambriamath', 'Caladea'],
])

export const successorOf = (name: string): string | undefined => successors.get(fontKey(name))

/** The fonts whose letters look most like those of this one: its family, under all its names, after what was made like it. */
export function relatedFonts(name: string): readonly string[] {
  const font = readName(name)
  if (font?.width !== 1) return []
  const family = families.get(font.family)!
  const successor = successorOf(name)
  return successor ? [successor, ...family] : family
}

/** Undefined for a font that nothing is known of. */
export function findFont(name: string): FontFigures | undefined {
  const found = readName(name)
  const family = found && fonts.get(found.family)
  if (!family || (found.cut === 0 && found.width === 1)) return family
  const { kind, widths, capitals } = family
  const isNarrow = found.width < 1 && (kind === 'sans' || kind === 'serif')
  return {
    ...family,
    kind: isNarrow ? 'narrow' : kind,
    cut: family.cut | found.cut,
    widths: widths.map((_, at) => widths[at | found.cut]! * found.width),
    ...(capitals && { capitals: capitals * found.width }),
  }
}

const usualFactor = 1.2

/** How high a line of single spacing is in terms of its font's size, but for East Asian letters. */
export function lineFactor(name: string): number {
  const gap = findFont(name)?.gap ?? 0
  return solidLineFactor(name) + gap / 1000
}

/** The same without the gap that some fonts want between their lines: texts have it and drawings don't. */
export function solidLineFactor(name: string): number {
  const font = findFont(name) ?? fileFonts.get(name.toLowerCase())
  return font ? (font.ascent + font.descent) / 1000 : usualFactor
}
