/*
 * Maps preset shape names to the handlers that turn a pointer position into adjust values, and
 * registers them as a side effect of being loaded. A handler is found by its index, so each list
 * must keep the order in which the preset defines its handles. Most handlers measure one distance
 * or angle and clamp it; `all` joins several where one handle moves more than one value, and
 * `seeks` searches where the place can't be reckoned back. Bounds given as strings are looked up
 * in the drag's data, as are the guides that some measures use, so these must be worked out before
 * a handler runs.
 */
import { type AdjustHandler, addAdjustHandlers } from './adjust-handles.ts'
import {
  aboveCentre,
  all,
  angle,
  bottom,
  bottomOfHeight,
  fromCentreOfHeight,
  fromCentreOfWidth,
  left,
  leftOfCentre,
  leftOfWidth,
  type Measure,
  right,
  rightOfWidth,
  seeks,
  sets,
  setsFreely,
  spanOfHeight,
  spanOfWidth,
  times,
  top,
  topOfHeight,
  turns,
} from './adjust-value-setters.ts'
import { circularHeadLength, curvedArrow, leastHeadWidth } from './curved-arrow-handles.ts'
import { degree, whole } from './guides.ts'

// Bounds count as the guides of a shape do: fractions in 1/100000, angles in 1/60000 degree.

/** One handle for each point of the leader: a pair of adjust values, the height first. */
const leaderPoints = (count: number) =>
  Array.from({ length: count }, (_, index) =>
    all(
      setsFreely(`adj${2 * index + 1}`, topOfHeight),
      setsFreely(`adj${2 * index + 2}`, leftOfWidth),
    ),
  )

/**
 * A single handle that moves two values, hence `all` inside a list of one: listed separately, they
 * would count as two handles and the second would never be reached by the first one's drag. Both
 * are measured from the centre and may leave the box. In a box of 200 × 100, a tip dragged to
 * (250, 150) gives adj1 = 100000 × (250 − 100) / 200 = 75000 and adj2 = 100000 × (150 − 50) / 100
 * = 100000.
 */
const tailTip = [all(setsFreely('adj1', fromCentreOfWidth), setsFreely('adj2', fromCentreOfHeight))]
/**
 * Two separate handles, one for each end. No bounds are needed, because `angle` already stays
 * within [0, 21600000). Straight above the centre, the arctangent gives −5400000, and adding a
 * whole turn makes it 16200000. In the very centre the angle is NaN, and `sets` then leaves the
 * old value in place.
 */
const angles = [sets('adj1', angle), sets('adj2', angle)]
/**
 * Counted in parts of the shorter side, so the same value gives the same inset along a wide and a
 * tall box. The limit of 50000 is half that side, where insets from two opposite edges meet. In a
 * box of 200 × 100, x = 30 gives 30000, x = 80 is held at 50000 and x = −5 at 0.
 */
const cornerInset = [sets('adj', left, 0, 50000)]
/**
 * The same range, but measured from the right edge, where the handle of these shapes sits: in a
 * box of 200 × 100, x = 170 lies 30 px inside and gives 30000. Moving the pointer to the right
 * therefore makes the value smaller, down to 0 at the edge.
 */
const upperRightInset = [sets('adj', right, 0, 50000)]
/** The centre of stars with an odd number of points lies below the box's. */
const starRadius = [
  sets(
    'adj',
    ({ y, h, data }) => {
      // Used both as the outer radius and as the centre's distance from the top, since the top
      // point touches the upper edge. Shapes whose data has no `vf` fall back to `whole`, which
      // leaves exactly h / 2. With a height of 100 that is 50; a `vf` of 110000 would make it 55,
      // and so put the centre 5 px lower.
      const radius = ((h / 2) * (data.vf ?? whole)) / whole
      // The inner radius as a part of the outer diameter, which is why 50000 is the most: there
      // the inner points are as far out as the outer ones. With a radius of 50, y = 20 leaves 30
      // px to the centre and gives 100000 × 30 / 100 = 30000. Below the centre the result is
      // negative and is held at 0.
      return (whole * (radius - y)) / (2 * radius)
    },
    0,
    50000,
  ),
]

/**
 * The first handle sets the shaft's thickness: the shaft is symmetric about the middle, so the
 * pointer's distance from there counts twice. The second sets the head's length from the tip, in
 * parts of the shorter side. In a box of 200 × 100, y = 25 gives adj1 = 50000 and x = 150 gives
 * adj2 = 50000. `maxAdj2` is read from the guides because the longest possible head depends on the
 * box; if that name were missing from the data, the bound would be NaN and adj2 would never
 * change.
 */
const rightArrow = [sets('adj1', spanOfHeight, 0, 100000), sets('adj2', right, 0, 'maxAdj2')]
/**
 * Differs in the second handle alone: the tip is at the left, so the head's length is x itself. In
 * a box of 200 × 100, x = 50 gives 50000. The double arrow shares this list, as its handle for the
 * heads is measured from the left edge too.
 */
const leftArrow = [sets('adj1', spanOfHeight, 0, 100000), sets('adj2', left, 0, 'maxAdj2')]
/**
 * The upright counterpart, with the axes swapped: thickness comes from x as a part of the width,
 * the head's length from y as a part of the shorter side. In a box of 200 × 100, x = 50 gives adj1
 * = 50000 and y = 30 gives adj2 = 30000. A pointer right of the middle gives a negative thickness,
 * which becomes 0.
 */
const upArrow = [sets('adj1', spanOfWidth, 0, 100000), sets('adj2', top, 0, 'maxAdj2')]

/** The handles of an arrow callout: shaft, head's half-width, head's length, text part. */
const calloutArrow = (across: Measure, length: Measure, textPart: Measure) => [
  sets('adj1', times(2, across), 0, 'maxAdj1'),
  sets('adj2', across, 0, 'maxAdj2'),
  sets('adj3', length, 0, 'maxAdj3'),
  sets('adj4', textPart, 0, 'maxAdj4'),
]

/** How far the pointer is below the height at which the mouth is a straight line: in the preset, 16515/21600 of the box's. */
const belowMouth: Measure = ({ y, h }) => (whole * (y - (16515 / 21600) * h)) / h

/** Between the pointer and an edge that other adjust values place, measured upwards. */
const aboveEdge =
  (edge: Measure): Measure =>
  drag =>
    (whole * (edge(drag) - drag.y)) / drag.h

/**
 * By preset name, what dragging each of its handles does: every formula is the reverse of the one that
 * places the handle, and the bounds are those of the preset's own guides, or wider. `hexagon` and `octagon`
 * have a handle that does nothing.
 */
export const adjustHandleHandlers: ReadonlyMap<string, readonly AdjustHandler[]> = new Map<
  string,
  readonly AdjustHandler[]
>([
  // Lines and connectors
  ['bentConnector3', [sets('adj1', leftOfWidth)]],
  ['bentConnector4', [sets('adj1', leftOfWidth), sets('adj2', topOfHeight)]],
  [
    'bentConnector5',
    [sets('adj1', leftOfWidth), sets('adj2', topOfHeight), sets('adj3', leftOfWidth)],
  ],
  ['curvedConnector3', [setsFreely('adj1', leftOfWidth)]],
  ['curvedConnector4', [setsFreely('adj1', leftOfWidth), setsFreely('adj2', topOfHeight)]],
  [
    'curvedConnector5',
    [
      setsFreely('adj1', leftOfWidth),
      setsFreely('adj2', topOfHeight),
      setsFreely('adj3', leftOfWidth),
    ],
  ],

  // Rectangles, frames and solids
  ['roundRect', cornerInset],
  ['round1Rect', upperRightInset],
  ['snip1Rect', upperRightInset],
  ['foldedCorner', upperRightInset],
  ...['round2SameRect', 'snip2SameRect'].map((name): [string, AdjustHandler[]] => [
    name,
    [sets('adj1', right, 0, 50000), sets('adj2', left, 0, 50000)],
  ]),
  ...['round2DiagRect', 'snip2DiagRect', 'snipRoundRect'].map((name): [string, AdjustHandler[]] => [
    name,
    [sets('adj1', left, 0, 50000), sets('adj2', right, 0, 50000)],
  ]),
  ['plaque', [sets('adj', left, 0, 100000)]],
  ['plus', [sets('adj', left, 0, 100000)]],
  ['bevel', cornerInset],
  ['frame', [sets('adj1', left, 0, 50000)]],
  ['halfFrame', [sets('adj1', top, 0, 'maxAdj1'), sets('adj2', left, 0, 'maxAdj2')]],
  [
    'corner',
    [
      sets('adj1', bottom, 0, ({ h, ss }) => (whole * h) / ss),
      sets('adj2', left, 0, ({ w, ss }) => (whole * w) / ss),
    ],
  ],
  ['diagStripe', [sets('adj', topOfHeight, 0, 100000)]],
  ['cube', [sets('adj', top, 0, 100000)]],
  ['can', [sets('adj', top, 0, 'maxAdj')]],

  // Round shapes and polygons
  ['arc', angles],
  ['chord', angles],
  ['pie', angles],
  ['blockArc', [sets('adj1', angle), all(sets('adj2', angle), seeks('adj3', 0, 50000))]],
  ['donut', cornerInset],
  ['noSmoking', cornerInset],
  ['moon', [sets('adj', leftOfWidth, 0, 87500)]],
  ['sun', [sets('adj', leftOfWidth, 12500, 46875)]],
  ['smileyFace', [sets('adj', belowMouth, -4653, 4653)]],
  ['teardrop', [sets('adj', times(2, fromCentreOfWidth), 0, 200000)]],
  ['triangle', [sets('adj', leftOfWidth, 0, 100000)]],
  ['parallelogram', [sets('adj', left, 0, ({ w, ss }) => (whole * w) / ss)]],
  ['trapezoid', [sets('adj', left, 0, ({ w, ss }) => (whole * w) / (2 * ss))]],

  // Stars
  ...[4, 5, 6, 7, 8, 10, 12, 16, 24, 32].map((points): [string, AdjustHandler[]] => [
    `star${points}`,
    starRadius,
  ]),

  // Arrows
  ['rightArrow', rightArrow],
  ['notchedRightArrow', rightArrow],
  ['stripedRightArrow', rightArrow],
  ['leftArrow', leftArrow],
  ['leftRightArrow', leftArrow],
  ['upArrow', upArrow],
  ['upDownArrow', upArrow],
  ['downArrow', [sets('adj1', spanOfWidth, 0, 100000), sets('adj2', bottom, 0, 'maxAdj2')]],
  ['homePlate', [sets('adj', right, 0, 'maxAdj')]],
  ['chevron', [sets('adj', right, 0, 'maxAdj')]],
  [
    'bentArrow',
    [
      sets('adj1', left, 0, 'maxAdj1'),
      sets('adj2', times(0.5, top), 0, 50000),
      sets('adj3', right, 0, 50000),
      sets('adj4', left, 0, 'maxAdj4'),
    ],
  ],
  [
    'bentUpArrow',
    [
      sets('adj1', bottom, 0, 50000),
      sets('adj2', times(0.5, right), 0, 50000),
      sets('adj3', top, 0, 50000),
    ],
  ],
  [
    'leftUpArrow',
    [
      sets(
        'adj1',
        ({ y, h, ss, data }) => (2 * whole * (h - (ss * data.a2!) / whole - y)) / ss,
        0,
        'maxAdj1',
      ),
      sets('adj2', times(0.5, right), 0, 50000),
      sets('adj3', top, 0, 'maxAdj3'),
    ],
  ],
  ...['leftRightUpArrow', 'quadArrow'].map((name): [string, AdjustHandler[]] => [
    name,
    [
      sets('adj1', times(2, leftOfCentre), 0, 'maxAdj1'),
      sets('adj2', leftOfCentre, 0, 50000),
      sets('adj3', top, 0, 'maxAdj3'),
    ],
  ]),
  [
    'uturnArrow',
    [
      sets('adj1', left, 0, 'maxAdj1'),
      sets('adj2', times(0.5, right), 0, 25000),
      sets('adj3', ({ y, ss, data }) => (whole * (data.y5! - y)) / ss, 0, 'maxAdj3'),
      sets('adj4', left, 0, 'maxAdj4'),
      sets('adj5', topOfHeight, 'minAdj5', 100000),
    ],
  ],
  ['curvedDownArrow', curvedArrow('upright', bottom)],
  ['curvedUpArrow', curvedArrow('upright', top)],
  ['curvedLeftArrow', curvedArrow('lying', left)],
  ['curvedRightArrow', curvedArrow('lying', right)],
  [
    'circularArrow',
    [
      sets('adj2', circularHeadLength, 0, 'maxAng'),
      sets('adj4', angle),
      // Both values move the handle, so they are sought in turn: each round brings it closer to the pointer.
      all(...Array(4).fill(all(turns('adj3'), seeks('adj1', 0, 'maxAdj1')))),
      seeks('adj5', leastHeadWidth, 25000),
    ],
  ],

  // Callouts
  ...['accentBorderCallout', 'accentCallout', 'borderCallout', 'callout'].flatMap(family =>
    [1, 2, 3].map((segments): [string, AdjustHandler[]] => [
      `${family}${segments}`,
      leaderPoints(segments + 1),
    ]),
  ),
  ['wedgeRectCallout', tailTip],
  ['wedgeRoundRectCallout', tailTip],
  ['wedgeEllipseCallout', tailTip],
  ['cloudCallout', tailTip],
  ['rightArrowCallout', calloutArrow(aboveCentre, right, leftOfWidth)],
  ['leftArrowCallout', calloutArrow(aboveCentre, left, rightOfWidth)],
  ['upArrowCallout', calloutArrow(leftOfCentre, top, bottomOfHeight)],
  ['downArrowCallout', calloutArrow(leftOfCentre, bottom, topOfHeight)],
  ['leftRightArrowCallout', calloutArrow(aboveCentre, left, spanOfWidth)],
  [
    'quadArrowCallout',
    [
      sets('adj1', times(2, leftOfCentre), 0, 'maxAdj1'),
      sets('adj2', leftOfCentre, 0, 50000),
      sets('adj3', top, 0, 'maxAdj3'),
      sets('adj4', spanOfHeight, 0, 'maxAdj4'),
    ],
  ],

  // Mathematical signs
  ['mathPlus', [sets('adj1', times(2, aboveCentre), 0, 73490)]],
  ['mathMinus', [sets('adj1', spanOfHeight, 0, 100000)]],
  ['mathMultiply', [sets('adj1', top, 0, 51965)]],
  [
    'mathDivide',
    [
      sets('adj1', spanOfHeight, 1000, 36745),
      sets(
        'adj2',
        aboveEdge(({ h, data }) => h * (1 / 2 - data.a1! / (2 * whole) - data.a3! / whole)),
        0,
        'maxAdj2',
      ),
      sets('adj3', ({ x, w, h }) => (whole * (w / 2 - x)) / h, 1000, 'maxAdj3'),
    ],
  ],
  [
    'mathEqual',
    [
      sets(
        'adj1',
        aboveEdge(({ h, data }) => h * (1 / 2 - data.a2! / (2 * whole))),
        0,
        36745,
      ),
      sets('adj2', spanOfHeight, 0, 'mAdj2'),
    ],
  ],
  [
    'mathNotEqual',
    [
      sets(
        'adj1',
        aboveEdge(({ h, data }) => h * (1 / 2 - data.a3! / (2 * whole))),
        0,
        50000,
      ),
      seeks('adj2', 70 * degree, 110 * degree),
      sets('adj3', spanOfHeight, 0, 'maxAdj3'),
    ],
  ],

  // Brackets, ribbons, scrolls and waves
  ['bracePair', [sets('adj', top, 0, 25000)]],
  ['bracketPair', [sets('adj', top, 0, 50000)]],
  ...['leftBrace', 'rightBrace'].map((name): [string, AdjustHandler[]] => [
    name,
    [sets('adj1', top, 0, 'maxAdj1'), sets('adj2', topOfHeight, 0, 100000)],
  ]),
  ['leftBracket', [sets('adj', top, 0, 'maxAdj')]],
  ['rightBracket', [sets('adj', top, 0, 'maxAdj')]],
  ['ribbon', [sets('adj1', topOfHeight, 0, 33333), sets('adj2', spanOfWidth, 25000, 75000)]],
  ['ribbon2', [sets('adj1', bottomOfHeight, 0, 33333), sets('adj2', spanOfWidth, 25000, 75000)]],
  [
    'ellipseRibbon',
    [
      sets('adj1', topOfHeight, 0, 100000),
      sets('adj2', spanOfWidth, 25000, 75000),
      sets('adj3', bottomOfHeight, 'minAdj3', 'adj1'),
    ],
  ],
  [
    'ellipseRibbon2',
    [
      sets('adj1', bottomOfHeight, 0, 100000),
      // Of all ribbons, this one alone may be pulled as wide as the shape.
      sets('adj2', spanOfWidth, 25000, 100000),
      sets('adj3', topOfHeight, 'minAdj3', 'adj1'),
    ],
  ],
  ['horizontalScroll', [sets('adj', left, 0, 25000)]],
  ['verticalScroll', [sets('adj', top, 0, 25000)]],
  ['wave', [sets('adj1', topOfHeight, 0, 20000), sets('adj2', fromCentreOfWidth, -10000, 10000)]],
  [
    'doubleWave',
    [sets('adj1', topOfHeight, 0, 12500), sets('adj2', fromCentreOfWidth, -10000, 10000)],
  ],
])

// Viewers drag no handles, and do without these.
addAdjustHandlers(adjustHandleHandlers)
