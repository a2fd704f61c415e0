/** The numbers of what a shape may say about itself. */
export const option = {
  rotation: 4,
  textLeft: 129,
  textTop: 130,
  textRight: 131,
  textBottom: 132,
  textWrap: 133,
  textAnchor: 135,
  textFlow: 136,
  textTurn: 137,
  textFlags: 191,
  letters: 192,
  letterSize: 195,
  letterFont: 197,
  letterFlags: 255,
  cropTop: 256,
  cropBottom: 257,
  cropLeft: 258,
  cropRight: 259,
  picture: 260,
  pictureClear: 263,
  pictureContrast: 264,
  pictureBrightness: 265,
  pictureFlags: 319,
  pathLeft: 320,
  pathTop: 321,
  pathRight: 322,
  pathBottom: 323,
  pathKind: 324,
  pathPoints: 325,
  pathParts: 326,
  pathGuides: 342,
  firstAdjustment: 327,
  fillType: 384,
  fillColor: 385,
  fillOpacity: 386,
  fillBackColor: 387,
  fillBackOpacity: 388,
  fillPicture: 390,
  fillAngle: 395,
  fillFocus: 396,
  fillToLeft: 397,
  fillToTop: 398,
  fillToRight: 399,
  fillToBottom: 400,
  fillColors: 407,
  fillFlags: 447,
  lineColor: 448,
  lineOpacity: 449,
  lineWidth: 459,
  lineDashes: 462,
  lineStart: 464,
  lineEnd: 465,
  lineStartWidth: 466,
  lineStartLength: 467,
  lineEndWidth: 468,
  lineEndLength: 469,
  lineJoin: 470,
  lineCap: 471,
  lineFlags: 511,
  shadowKind: 512,
  shadowColor: 513,
  shadowOtherColor: 514,
  shadowOpacity: 516,
  shadowRight: 517,
  shadowDown: 518,
  shadowOtherRight: 519,
  shadowOtherDown: 520,
  /** The next four are a matrix, by which the shadow leans. */
  shadowXToX: 521,
  shadowYToX: 522,
  shadowXToY: 523,
  shadowYToY: 524,
  shadowOriginX: 528,
  shadowOriginY: 529,
  shadowFlags: 575,
  master: 769,
  name: 896,
  wrapLeft: 900,
  wrapTop: 901,
  wrapRight: 902,
  wrapBottom: 903,
  alignH: 911,
  originH: 912,
  alignV: 913,
  originV: 914,
  tableFlags: 927,
  shapeFlags: 959,
} as const

/** What `fillType` says */
export const fillTypes = {
  solid: 0,
  pattern: 1,
  texture: 2,
  picture: 3,
  /** This one and all others below `behind` are gradients. */
  firstGradient: 4,
  /** The shape shows the part of the page's background that lies behind it. */
  behind: 9,
} as const
/** What `pathKind` says of a path that has points only */
export const pathKinds = { openLines: 0, closedLines: 1, openCurves: 2, closedCurves: 3 } as const

/** of `fillFlags` and `lineFlags` */
export const filledFlag = 0x10
export const strokedFlag = 0x08
/** of `fillFlags`: colours run in another direction when the shape is turned */
export const turningFillFlag = 0x20
/** of `shadowFlags` */
export const shadowedFlag = 0x02
/** of `letterFlags` */
export const letterFlag = { italic: 0x10, bold: 0x20 } as const
/** of `letterFlags`: the letters are the shape */
export const letteredFlag = 0x4000

/** of `textFlags`: the shape grows with its text */
export const fitsTextFlag = 0x02
/** of `pictureFlags` */
export const pictureFlag = { twoTone: 0x02, grey: 0x04 } as const
/** of `shapeFlags` */
export const hiddenFlag = 0x02
export const behindFlag = 0x20
