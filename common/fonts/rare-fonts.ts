import { withoutSpaces } from './font-names.ts'
import published from './published-fonts.txt?raw'

/**
 * Fonts that come with office programs and systems, or used to, as rows of `font-table.ts`. Nobody publishes figures for
 * them: these are estimated by those of fonts that look alike. Narrow handwriting counts as narrow, too: letters of a usual
 * font would be tiny where they are as wide.
 */
const table = `
  agency fb: narrow 930 250 0 345 372
  albertus medium, albertus: sans 930 240 0 455 475
  algerian: serif* 950 300 0 530
  american typewriter: serif 930 250 0 480 500
  avenir, avenir next: sans 1000 366 0 462 482
  baskerville old face: serif 900 240 0 386
  bauhaus 93: sans* 950 250 0 470
  bell mt: serif 850 230 0 400 430 365
  berlin sans fb: sans 900 220 0 425 445
  berlin sans fb demi: sans* 900 220 0 450
  bernard mt condensed: serif* 930 260 0 385
  blackadder itc: narrow 960 310 0 320
  bodoni mt: serif 920 280 0 412 448 395 430
  bodoni mt black: serif* 930 270 0 505
  bodoni mt condensed: serif 920 280 0 288 310 280 300
  bodoni mt poster compressed: serif* 920 270 0 250
  bradley hand itc, bradley hand: sans 950 310 0 430
  britannic bold: sans* 880 220 0 450
  broadway: sans* 900 230 0 545
  brush script mt: narrow 890 330 0 328
  californian fb: serif 890 240 0 405 440 365
  calisto mt: serif 900 250 0 425 455 400 430
  castellar: serif 900 230 0 690
  centaur: serif 890 250 0 372
  chiller: narrow 880 270 0 290
  cochin: serif 900 250 0 405 440 380
  colonna mt: serif 860 210 0 390
  cooper black: serif* 920 230 0 510
  copperplate gothic light: sans 850 240 0 590
  copperplate gothic bold: sans* 850 240 0 610
  curlz mt: narrow 980 330 0 385
  edwardian script itc: narrow 880 300 0 290
  elephant: serif* 1000 290 0 555 555 555
  engravers mt: serif* 900 260 0 790
  eras light itc: sans 890 240 0 415
  eras medium itc: sans 890 240 0 440
  eras demi itc: sans* 890 240 0 465
  eras bold itc: sans* 890 240 0 500
  felix titling: serif 900 270 0 640
  footlight mt light: serif 860 220 0 415
  forte: sans* 930 290 0 430
  freestyle script: narrow 880 280 0 268
  french script mt: narrow 860 270 0 285
  futura: sans 1030 260 0 445 480
  gabriola: serif 1100 740 0 335
  gigi: narrow 960 340 0 395
  gill sans ultra bold: sans* 920 240 0 640
  gloucester mt extra condensed: serif 890 250 0 262
  goudy old style, goudy: serif 890 240 0 396 425 370
  goudy stout: serif* 1000 330 0 880
  haettenschweiler: narrow* 850 200 0 335
  harlow solid italic: narrow* 930 290 0 375
  harrington: serif 910 250 0 425
  high tower text: serif 900 260 0 410 410 370
  hoefler text: serif 900 260 0 415 450 380
  imprint mt shadow: serif 900 250 0 440
  informal roman: narrow 850 220 0 340
  ink free: sans 960 290 0 410
  jokerman: sans* 1100 420 0 500
  juice itc: narrow 850 230 0 258
  kristen itc: sans 1020 330 0 500
  kunstler script: narrow 830 260 0 268
  lucida bright: serif 960 210 0 475 505 475 505
  lucida calligraphy: sans 1010 330 0 522
  lucida fax: serif 960 210 0 500 525 500 525
  lucida handwriting: sans 1010 370 0 545
  magneto: sans* 900 290 0 530
  maiandra gd: sans 920 260 0 450
  matura mt script capitals: sans* 980 350 0 430
  mistral: narrow 900 310 0 335
  modern no. 20: serif 820 210 0 405
  monotype corsiva: serif 830 270 0 362
  niagara solid, niagara engraved: narrow 840 200 0 228
  ocr a extended: mono 830 210 0 603
  old english text mt: serif 890 290 0 410
  onyx: serif* 850 210 0 250
  optima: sans 920 270 0 432 455 432
  palace script mt: narrow 770 220 0 228
  papyrus: sans 1060 510 0 435
  parchment: serif 830 260 0 190
  perpetua: serif 870 270 0 376 410 345 380
  perpetua titling mt: serif 860 240 0 590 630
  playbill: serif* 800 190 0 258
  poor richard: serif 890 220 0 390
  pristina: narrow 960 350 0 335
  rage italic: narrow 900 330 0 355
  ravie: sans* 1040 310 0 640
  script mt bold: narrow* 880 300 0 385
  segoe print: sans 1230 540 0 530 555
  segoe script: sans 1100 490 0 555 580
  showcard gothic: sans* 950 290 0 520
  sitka text, sitka small, sitka: serif 1000 430 0 462 495 445 480
  snap itc: sans* 980 310 0 565
  stencil: serif* 880 290 0 510
  sylfaen: serif 960 360 0 428
  tempus sans itc: sans 960 340 0 440
  viner hand itc: sans 1080 510 0 480
  vivaldi: narrow 880 300 0 305
  vladimir script: narrow 880 310 0 325
  wide latin: serif* 900 290 0 850
`

const rows = new Map<string, string>()
// Those in the table come last: their figures are of fonts that others were named after.
for (const row of [...published.trim().split('\n'), ...table.trim().split('\n')]) {
  for (const name of row.slice(0, row.indexOf(':')).split(',')) rows.set(withoutSpaces(name), row)
}

/** The row of a family, by its name as `withoutSpaces` writes it. */
export const findRareFont = (key: string): string | undefined => rows.get(key)
