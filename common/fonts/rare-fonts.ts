import published from './published-fonts.txt?raw'
import { rowsByName } from './rows-by-name.ts'

/**
 * Fonts that come with office programs and systems, or used to, as rows that `readFontRow` reads. Where nobody
 * publishes figures, those of fonts that look alike stand for them. Narrow handwriting counts as narrow, too: letters
 * of a usual font would be tiny where they are as wide.
 */
const table = `
  agency fb: narrow 930 250 0 345 372
  albertus medium, albertus: sans 930 240 0 455 475
  algerian: serif* 888 224 0 530 space 250
  american typewriter: serif 930 250 0 480 500
  arial rounded mt bold: sans* 946 211 0 497 space 250
  avenir, avenir next: sans 1000 366 0 462 482
  baskerville old face: serif 900 240 0 405 space 250 digit 492
  bauhaus 93: sans* 899 233 0 453 space 250
  bell mt: serif 850 230 0 400 430 365
  berlin sans fb: sans 900 220 0 425 445
  berlin sans fb demi: sans* 900 220 0 450
  bernard mt condensed: serif* 970 218 0 392 space 245
  blackadder itc: narrow 839 386 0 351 space 159
  bodoni mt: serif 920 280 0 412 448 395 430
  bodoni mt black: serif* 930 270 0 505
  bodoni mt condensed: serif 920 280 0 288 310 280 300
  bodoni mt poster compressed: serif* 932 216 0 244 space 141
  bradley hand itc, bradley hand: sans 849 398 0 433 space 255
  britannic bold: sans* 880 220 0 453 space 300
  broadway: sans* 913 220 0 553 space 250
  brush script mt: narrow 889 338 0 347 space 281
  californian fb: serif 890 240 0 405 440 365
  calisto mt: serif 900 250 0 425 455 400 430
  castellar: serif 917 279 0 660 space 360
  centaur: serif 852 288 0 384 space 245
  chiller: narrow 849 305 0 306 space 280
  cochin: serif 900 250 0 405 440 380
  colonna mt: serif 713 344 0 431 space 245
  cooper black: serif* 918 229 0 525 space 250 digit 600
  copperplate gothic light: sans 850 240 0 590
  copperplate gothic bold: sans* 850 240 0 610
  curlz mt: narrow 1027 300 0 394 space 301
  edwardian script itc: narrow 851 328 0 307 space 177 digit 478
  elephant: serif* 1000 290 0 555 555 555
  engravers mt: serif* 938 227 0 788 space 323 digit 646
  eras light itc: sans 890 240 0 415
  eras medium itc: sans 890 240 0 440
  eras demi itc: sans* 890 240 0 465
  eras bold itc: sans* 890 240 0 500
  felix titling: serif 928 241 0 583 space 291
  footlight mt light: serif 860 220 0 422 space 250 digit 552
  forte: sans* 880 214 0 440 space 266
  freestyle script: narrow 851 327 0 274 space 250
  french script mt: narrow 834 305 0 310 space 250
  futura: sans 1030 260 0 445 480
  futura condensed light: narrow 1030 260 0 294 space 208
  gabriola: serif 684 316 700 316 space 175
  gigi: narrow 971 411 0 413 space 210
  gill sans ultra bold: sans* 920 240 0 640
  gloucester mt extra condensed: serif 945 218 0 285 space 174 digit 386
  goudy old style, goudy: serif 890 240 0 396 425 370
  goudy stout: serif* 1019 349 0 1100 space 500 digit 825
  haettenschweiler: narrow* 850 200 0 313 space 178
  harlow solid italic: narrow* 875 388 0 420 space 250 digit 467
  harrington: serif 945 230 0 447 space 250
  high tower text: serif 900 260 0 410 410 370
  hoefler text: serif 900 260 0 415 450 380
  imprint mt shadow: serif 929 249 0 445 space 250
  informal roman: narrow 950 250 0 377 space 335
  ink free: sans 960 290 0 410
  jokerman: sans* 1156 356 0 502 space 249
  juice itc: narrow 929 260 0 292 space 187
  kristen itc: sans 1028 332 0 511 space 300
  kunstler script: narrow 827 267 0 291 space 167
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
  niagara solid, niagara engraved: narrow 875 196 0 239 space 150
  ms reference sans serif: sans 1005 210 0 521 space 352
  ocr a extended: mono 830 210 0 603
  nyala: serif 750 170 125 385 space 293
  old english text mt: serif 890 290 0 426 space 255
  onyx: serif* 888 182 0 244 space 141
  optima: sans 920 270 0 432 455 432
  palace script mt: narrow 770 220 0 253 space 156
  papyrus: sans 1052 521 0 453 space 213
  parchment: serif 750 318 0 228 space 90
  perpetua: serif 820 326 0 378 412 347 382 space 225
  perpetua titling mt: serif 860 240 0 588 628 space 333
  playbill: serif* 800 190 0 252 space 300
  poor richard: serif 910 216 0 381 space 160
  pristina: narrow 750 447 0 332 space 180
  rage italic: narrow 846 410 0 372 space 250
  ravie: sans* 1040 310 0 696 space 400
  script mt bold: narrow* 952 252 0 415 space 250
  segoe print: sans 1248 495 0 527 552 space 400 digit 730
  segoe script: sans 1089 495 0 562 587 space 400 digit 730
  showcard gothic: sans* 950 290 0 551 space 200
  sitka text, sitka small, sitka: serif 1000 430 0 462 495 445 480
  snap itc: sans* 1013 272 0 599 space 433
  stencil: serif* 880 290 0 510
  sylfaen: serif 960 360 0 428
  tempus sans itc: sans 960 340 0 440
  viner hand itc: sans 1080 510 0 480
  vivaldi: narrow 880 300 0 305
  vladimir script: narrow 880 310 0 325
  wide latin: serif* 900 290 0 850
`

/** Where both tables have a name, `table` counts: the published row is of another font, which took over the name. */
export const findRareFont = rowsByName(published, table)
