/** Of fonts with letters. Narrow ones are sans-serif. */
export type LetterKind = 'sans' | 'serif' | 'mono' | 'narrow'

/** Fonts of signs draw them in the places of letters. */
export type FontKind = LetterKind | 'signs'

/** What a reader without the font must know of it. In 1/1000 of the font's size. */
export interface FontFigures {
  readonly kind: FontKind
  /** Its usual letters are as strong as bold ones of others. */
  readonly isHeavy: boolean
  /** of a line above and below the baseline, and between two lines */
  readonly ascent: number
  readonly descent: number
  readonly gap: number
  /** of a letter in English texts: normal, bold, italic and both; 0 for signs */
  readonly widths: readonly [number, number, number, number]
}

/**
 * By names in lower case: kind, ascent, descent, gap, widths. A font without figures for its bold or italic cut has
 * none: browsers make them of the normal one.
 */
const table = `
  aptos: sans 939 282 0 445 468 445 468
  aptos display: sans 939 282 0 430 455 430 455
  aptos narrow: narrow 939 282 0 391 412 391 412
  arial, albany, arimo, freesans, helvetica, liberation sans, microsoft sans serif: sans 905 212 33 456 483 457 483
  arial black: sans 1100 310 0 560
  arial narrow, liberation sans narrow: narrow 936 212 0 374 396 374 396
  arial unicode ms: sans 1069 271 0 456
  barlow: sans 1000 200 0 430 444 420 433
  baskerville: serif 900 244 0 412 460 385 433
  bebas neue: narrow 900 300 0 341
  book antiqua: serif 923 283 41 453 467 415 460
  bookman old style: serif 933 234 0 502 534 493 541
  calibri, carlito: sans 952 269 0 414 424 413 424
  calibri light: sans 952 269 0 414 424 413 424
  cambria, caladea, cambria math: serif 950 222 0 413 450 405 445
  candara: sans 952 269 0 439 462 433 458
  century, century schoolbook: serif 985 215 0 474 526 466 515
  century gothic: sans 1006 220 0 491 491 491 490
  comic sans ms: sans 1102 291 0 481 521 481 521
  consolas: mono 920 251 0 550
  constantia: serif 952 269 0 444 474 430 462
  corbel: sans 952 269 0 438 456 428 449
  courier new, courier, cousine, cumberland, liberation mono: mono 833 300 0 600
  dejavu sans, bitstream vera sans: sans 928 236 0 516 580 516 579
  dejavu sans mono: mono 928 236 0 602
  dejavu serif: serif 939 236 0 525 576 525 576
  eb garamond: serif 1007 298 0 388 428 379 433
  exo 2: sans 999 201 0 459 478 460 480
  franklin gothic book: sans 910 223 0 433
  franklin gothic medium: sans 910 223 0 444
  garamond: serif 862 263 0 387 430 340 395
  georgia, gelasio: serif 917 219 0 450 523 458 533
  gill sans mt, gill sans: sans 918 231 0 429 476 402 453
  helvetica neue: sans 952 213 28 454 484 452 485
  impact: sans 1009 210 0 402
  inconsolata: mono 859 190 0 500
  inter: sans 969 241 0 482 496 484 500
  lato: sans 987 213 0 449 453 424 429
  libre franklin: sans 966 246 0 471 487 471 487
  lora: serif 1006 274 0 472 486 459 466
  lucida console, lucida sans typewriter: mono 789 211 0 602
  lucida grande, lucida sans: sans 967 211 0 496 527
  lucida sans unicode: sans 1097 440 0 496
  merriweather: serif 984 273 0 489 503 460 468
  montserrat: sans 968 251 0 507 534 513 538
  myriad pro: sans 952 248 0 430 455 412 439
  nimbus sans l, nimbus sans: sans 729 271 0 456 483 457 483
  noto sans: sans 1069 293 0 476 506 449 479
  noto serif: serif 1069 293 0 483 509 471 512
  nunito, nunito sans: sans 1011 353 0 456 474 456 474
  open sans: sans 1069 293 0 473 507 448 481
  open sans condensed: narrow 1069 293 0 326 402 299 402
  oswald: narrow 1193 289 0 366 414
  palatino linotype, palatino: serif 1050 283 17 453 467 415 460
  playfair display: serif 1082 251 0 456 467 433 460
  poppins: sans 1050 350 100 504 519 509 522
  pt sans: sans 1018 276 0 435 435 412 414
  pt serif: serif 1039 286 0 452 488 430 461
  raleway: sans 940 234 0 467 485 452 472
  roboto: sans 928 244 0 451 457 438 445
  roboto condensed: narrow 928 244 0 400 407 390 396
  roboto mono: mono 1048 271 0 600
  roboto slab: serif 1048 271 0 479 485
  rockwell: serif 888 286 0 458 503 458 503
  segoe ui: sans 1079 251 0 447 479 437 477
  segoe ui black: sans 1079 251 0 503 503 501 501
  segoe ui light: sans 1079 251 0 423 479 416 477
  segoe ui semibold: sans 1079 251 0 461 479 456 477
  segoe ui semilight: sans 1079 251 0 435 479 425 477
  source code pro: mono 984 273 0 600
  source sans pro, source sans 3: sans 984 273 0 421 447 411 434
  symbol, euclid symbol, mt symbol: signs 1005 220 0
  tahoma: sans 1000 207 0 451 514
  times new roman, liberation serif, thorndale, times, tinos: serif 891 216 42 416 439 413 425
  titillium web, titillium weblight, titillium webregular: sans 1133 388 0 425 439 399 411
  trebuchet ms: sans 939 222 0 460 481 464 489
  tw cen mt: sans 862 229 0 415 446
  ubuntu: sans 932 189 28 459 484 444 472
  verdana: sans 1005 210 0 516 576 516 576
  wingdings, wingdings 2, wingdings 3, webdings, monotype sorts, fences, mt extra, euclid extra: signs 899 211 0
  work sans: sans 930 243 0 503 506 497 505
`

const heavy = /\b(?:black|impact|(?:semi|demi|extra|ultra)?[ -]?bold)$/
/** Weights of a family have names of their own. */
const weight =
  /[ -](?:thin|(?:extra|ultra|semi|demi)?[ -]?(?:light|bold)|book|regular|medium|black|heavy)$/

/** names in the order of the table, by each of them without spaces */
const families = new Map<string, readonly string[]>()
/** by `fontKey` */
const fonts = new Map(table.trim().split('\n').flatMap(readRow))

function readRow(row: string): [string, FontFigures][] {
  const [names = '', figures = ''] = row.split(':')
  const [kind, ...numbers] = figures.trim().split(' ')
  const [ascent = 0, descent = 0, gap = 0, normal = 0, bold = normal, italic = normal] =
    numbers.map(Number)
  const widths = [normal, bold, italic, Number(numbers[6] ?? bold)] as const
  const font = { kind: kind as FontKind, ascent, descent, gap, widths }
  const family = names.split(',').map(part => part.trim())
  return family.map(name => {
    const key = withoutSpaces(name)
    families.set(key, family)
    return [key, { ...font, isHeavy: heavy.test(name) }]
  })
}

/** Some programs write "TrebuchetMS". */
function withoutSpaces(name: string): string {
  return name.toLowerCase().replace(/[\s-]+/g, '')
}

/** One key for all the names of a font, in lower case and without spaces; that of its family for most weights. */
export function fontKey(name: string): string {
  const key = withoutSpaces(name)
  return fonts.has(key) ? key : withoutSpaces(name.toLowerCase().trim().replace(weight, ''))
}

/** The fonts whose letters look most like those of this one: its family without a weight, under all its names. */
export function relatedFonts(name: string): readonly string[] {
  return families.get(withoutSpaces(name.toLowerCase().trim().replace(weight, ''))) ?? []
}

/** Undefined for a font that nothing is known of. */
export function findFont(name: string): FontFigures | undefined {
  const key = fontKey(name)
  const family = fonts.get(key)
  const isWeight = key !== withoutSpaces(name)
  if (!family || !isWeight || !heavy.test(name.toLowerCase().trim())) return family
  const [, bold, , both] = family.widths
  return { ...family, isHeavy: true, widths: [bold, bold, both, both] }
}

const usualFactor = 1.2
const eastAsianFactor = 1.3

/** How high a line of single spacing is in terms of its font's size. */
export function lineFactor(name: string, isEastAsian: boolean): number {
  const gap = findFont(name)?.gap ?? 0
  const latin = solidLineFactor(name) + gap / 1000
  return isEastAsian ? Math.max(latin, eastAsianFactor) : latin
}

/** The same without the gap that some fonts want between their lines: texts have it and drawings don't. */
export function solidLineFactor(name: string): number {
  const font = findFont(name)
  return font ? (font.ascent + font.descent) / 1000 : usualFactor
}
