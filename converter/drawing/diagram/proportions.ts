/*
 * How office programs divide the room of a diagram. Each file with a diagram carries the definition of its layout, and
 * these are the figures that stand there. Where something was found on diagrams instead, it says so.
 */

/** Definitions give some lengths in mm per point of a text's size. Here they are in terms of that size. */
const sizes = (mmOfPoint: number) => (mmOfPoint * 72) / 25.4

/** The size of texts below a heading, in terms of the heading's. Found on diagrams. */
export const itemSize = 0.78

/** Distances in a shape, in sizes of its text. */
export const text = {
  /** what a shape keeps free around it */
  across: 0.3,
  down: 0.15,
  /** in terms of single spacing, found on diagrams */
  line: 0.9,
  /** after a paragraph */
  gap: 0.2,
  /** of an item beside its mark, found on diagrams */
  indent: 0.8,
  /** which a round box keeps free at its sides, in terms of the shorter one */
  corner: 0.05,
}

/** Headings beside sheets with what is below them, in widths of the room and heights of a heading. */
export const headedRows = { heading: 0.36, sheet: 0.64, sheetHeight: 0.8, gap: 0.05 }

/** Headings in bars over what is below them, in sizes of the heading's text. */
export const bars = { bar: sizes(0.52), gap: sizes(0.08), itemsLeft: 0.05 }

/** Like `bars`, in frames, which begin behind the middle of their bar; `left` and `width` are in widths of the room. */
export const framedBars = {
  left: 0.05,
  width: 0.7,
  bar: sizes(0.82),
  frame: sizes(0.7),
  gap: sizes(0.15),
}

/**
 * Headings side by side, each over a sheet with what is below it. The gap is in widths of one, the air around a text in
 * sizes of it and found on diagrams.
 */
export const headedColumns = { gap: 0.14, air: 0.75 }

/** Blocks in rows, in widths of a block. */
export const blocks = { height: 0.6, gap: 0.1 }

const stepGap = 0.4
/** Boxes with arrows between them, in widths of a box. An arrow begins and ends at a distance from the boxes. */
export const steps = {
  gap: stepGap,
  height: 0.6,
  arrowFrom: 0.25 * stepGap,
  arrowLength: 0.53 * stepGap,
  arrowThickness: 0.62 * stepGap,
}

/** Arrows below each other that point to the next, in heights of the last one, which is a mere box. */
export const segments = {
  arrow: 1.538,
  /** Each overlaps the next a little. */
  gap: -0.015,
  /** of the arrow: where what is below its text stands, and how much of it that takes up */
  arrowItems: { top: 0.351, height: 0.299 },
  boxItems: { top: 0.52, height: 0.46 },
}

/** Arrows that follow each other, in widths of one. */
export const chevrons = { gap: -0.1, height: 0.4, items: 0.8 }

/** Shapes on a circle, in widths of one. The distance leaves room for an arrow. Found on diagrams. */
export const cycle = { height: 0.65, distance: 1.35, arrowLength: 0.24, arrowThickness: 0.3 }

/** A text in an ellipse has so much of its width and height. */
export const innerEllipse = Math.SQRT1_2

/**
 * Circles that share their middle, in widths of one: how far from there they stand, and the room for the words, which stand
 * further out. Found on diagrams.
 */
export const overlapping = { distance: 0.43, words: { further: 1.4, width: 0.58, height: 0.42 } }

/** Circles around another, in widths of one: from middle to middle, and at least between neighbours */
export const satellites = { distance: 1.5, gap: 0.1 }

/** Boxes in levels, in widths of a box. */
export const levels = { gap: 0.21, height: 0.5 }

/** Boxes over all those that belong to them; the gap is in widths of the room, found on diagrams. */
export const tiers = { gap: 0.01 }

/** Four tiles with a heading over their middle, in widths and heights of the room; their texts in heights of a tile. */
export const matrix = { tile: 0.5, textHeight: 0.75, centerWidth: 0.3, centerHeight: 0.25 }

/** Boxes on a triangle as wide as it is high, in terms of its height; they begin at its middle. */
export const pyramid = { box: 0.65, boxes: 0.8, gap: 0.125 }
