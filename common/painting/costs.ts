import { mostPhonePoints } from '../pictures/phone-canvas.ts'

/*
 * What drawing takes a browser, in ms of an office computer; a phone takes some four times as long.
 * `npm run bench -- costs` measures all of this on the machine at hand and prints it beside the numbers here.
 * `node tools/count-costs.mjs FILE…` counts what files need of it.
 */

/** Each time that a page is painted, at its usual size. Lengths are px, areas px². */
export const paintingCosts = {
  /** of any shape, however small */
  shape: 0.005,
  /** of a line, for each px that it is long */
  lineLength: 0.00006,
  /** of a line or a fill, for each px² that it covers */
  area: 2.5e-7,
  /** Browsers put the lines that a row of points meets in order: for each two of them, in each row. */
  meeting: 2e-7,
  /** of an outline with many lines, for each */
  outlineLine: 0.0006,
  /** of one that is wider than a point, with its corner */
  wideLine: 0.005,
  /** of each dash, in lines that turn */
  dash: 0.004,
  /** of one with round ends */
  roundDash: 0.01,
  /**
   * A gradient or pattern is a picture to the browser, which loads each in slices and then paints all anew. So no
   * benchmark shows these two: slides with 600 small ones, or 12 as large as the slide, keep answering while people zoom.
   * Of 1150 slides and templates that people made, none has more than 24, nor more than two as large as itself.
   */
  blend: 0.5,
  blendArea: 5e-5,
  /** Pictures are scaled to their place. */
  pictureArea: 5e-6,
  /** What fades, or is seen through something, is painted by itself first. */
  fadedArea: 1e-4,
  /** of what is blurred, however small it is */
  blur: 1,
  /** of what is blurred, for each px², if it reaches but a little beyond itself */
  blurArea: 1e-4,
  /** A chart is a canvas of its own: it takes memory, and browsers lay all of them together with every frame. */
  canvasArea: 5e-5,
} as const

/** Each time that something is cut along an outline, on the canvas of a PDF page. */
export const clipCosts = {
  /** for all of the canvas */
  canvas: 4,
  /** for each px of the outline, which also takes what a fill does */
  length: 1e-4,
} as const

/** Once, when a page is laid out. */
export const layoutCosts = {
  /** Drawing takes half of it; the other half is for finding, selecting and copying. */
  letter: 0.002,
  /** Browsers draw it by its outline. */
  stretchedLetter: 0.2,
  /** of letters that look the same */
  run: 0.1,
  line: 0.15,
  /** of a table, without its text */
  cell: 0.2,
  /** of anything that stands at its own place, without its text */
  box: 0.4,
  /** of each shape in such a box */
  shape: 0.2,
  /** A font or size that is new has to be found and measured. */
  font: 2.5,
  chart: 5,
} as const

/**
 * For a drawing in SVG, which comes with a file: to read it, lay it out and paint it once, as wide as `svgWidth`. What the
 * benchmark measures at best, real drawings and hostile ones alike, is mostly between half of that and a third more.
 */
export const svgCosts = {
  /** of any element; most are small shapes of one colour */
  shape: 0.03,
  /** of a text */
  letter: 0.002,
  /** of a text that has a place for each of its letters */
  placedLetter: 0.04,
  /** of a text that has each letter moved, as along a line or to fill a width */
  movedLetter: 0.03,
  /** of the text that describes an outline, once */
  pathLetter: 0.00008,
  /** Lines as long as the drawing is wide */
  line: 0.02,
  /** that are wider than a point, or bound a fill with so many corners that browsers look closer at each point */
  wideLine: 0.1,
  /** in lines that are wider than a point, which are filled */
  corner: 0.01,
  /** Browsers put the lines around a fill in order: for each that begins in a row of points, and each that it meets there. */
  meeting: 2e-6,
  dash: 0.004,
  /** Browsers put the dashes of wide lines in order, too: for each two that meet */
  dashMeeting: 4e-7,
  // To go once over the whole drawing:

  /** with a colour */
  color: 0.15,
  /** with a gradient or pattern */
  shade: 2.5,
  /** for each colour of a gradient */
  gradientStop: 0.03,
  /** with what is painted by itself first, or cut to an outline */
  layer: 0.8,
  /** with what is seen through a mask */
  mask: 2.5,
  /** with a step of a filter, such as a short blur */
  filterStep: 20,

  /** of any filter, however small */
  filter: 0.2,
  /** of a picture, which is unpacked */
  point: 1e-5,
} as const
/** px */
export const svgWidth = 1000
/**
 * ms of one drawing, and of all those within it. Of 8800 that programs wrote, a dozen takes more than 300, and pages of text
 * saved as drawings up to 700. Only plots of more than 10,000 points and maps with every bay come near, or are too much.
 */
export const mostOfDrawing = 1200

/** ms of one that a worker paints once, while the page goes on. Emblems of 30,000 shapes take a third of it. */
export const mostInWorker = 8000

/** ms that a page, a slide or a screen full of cells may take. The fullest that people make take less than half. */
export const mostOfPage = {
  /** It is painted anew when any part of it changes, and nothing else happens meanwhile. */
  painting: 1000,
  /** of that, for what shapes can do without */
  ornaments: 320,
  /** of a page, which is laid out object by object */
  layout: 1200,
  /** of each object, which is laid out in one go */
  object: 600,
  /** Finding fonts counts apart: texts that get none of their own are still texts. */
  fonts: 800,
  /** of that, for one object */
  fontsOfObject: 500,
} as const

/** What one path of a PDF page may take, as browsers draw it in one go: ms, but for lengths, which are px */
export const mostOfPath = {
  fill: 300,
  dashes: 500,
  wideLines: 1500,
  /** of those that are drawn in one go: opaque ones come in pieces */
  wideLinesAtOnce: 500,
  /** maps have a tenth of it */
  outlineLength: 10_000_000,
  lineLength: 50_000_000,
  /** of lines that are wider than a point: they cover the page many times */
  wideLineLength: 10_000_000,
  /** of all clips within each other: browsers only keep their paths, and work them out anew for every frame. */
  clips: 400,
} as const

/**
 * ms that the slides of a deck may take beyond what each has for itself. They stay in memory, where what is laid out in
 * 1 ms takes some 10 KB.
 */
export const mostOfFile = { layout: 25_000 } as const

/** Pixels of a canvas. Phones refuse more than 16 million, and need a third of a second for so many. */
export const mostPixels = {
  /** of a chart in a sheet, which stays there */
  chart: 8_000_000,
  /** of others: as wide as a slide, they are sharp up to one and a half times their size on a fine screen */
  picture: 5_000_000,
} as const

/** Points of pictures. Browsers keep four bytes for each, and take some 10 ms to unpack a million. */
export const mostPoints = {
  /** of one picture: a phone's panorama has 64 million */
  picture: 110_000_000,
  /**
   * of all pictures of a file, beyond `ofByte` for each byte that they take in it: photos have some ten points a byte,
   * drawings and scanned pages less than a hundred or two
   */
  file: 400_000_000,
  ofByte: 200,
  /** of what is shown: sharp on a page at four times its size, and few enough for browsers to keep */
  fitted: 10_000_000,
  /** that any picture may have, however few bytes it takes: with so few, it hardly shows anything */
  empty: 1_000_000,
} as const

/** Points of pictures on a page of a PDF file, which are unpacked each time that the page comes into view. */
export const mostPointsOnPage = {
  /** of one that keeps them all, such as an A4 page that is scanned with 400 dpi */
  picture: mostPhonePoints,
  /** of all; each gets half of what is left at most */
  page: 2 * mostPhonePoints,
  /** as many as a screen shows */
  inAnyCase: 1_000_000,
  /** of one that can be read row by row: a plan on A0, scanned with 600 dpi */
  rowByRow: 600_000_000,
  /** of one that can only be read as a whole: such a plan with 300 dpi */
  atOnce: 150_000_000,
} as const
