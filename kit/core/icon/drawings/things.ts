/*
 * Holds drawings of objects, views and cards, as data for the same two ways of showing an icon:
 * inside the element or as a background. Outlines come from `lines` or `line`, solid shapes are
 * bare strings, and a part with a colour of its own is an object. Larger drawings state grid and
 * line width themselves, since `lines` is bound to a grid of 16 and a width of 1.5.
 */
import type { Drawing } from '../drawing.ts'
import { line, lines } from './lines.ts'

export const calendar = lines(
  'M3.75 3.75h8.5a1 1 0 0 1 1 1v7.5a1 1 0 0 1-1 1h-8.5a1 1 0 0 1-1-1v-7.5a1 1 0 0 1 1-1M2.75 6.75h10.5M5.25 1.75v2M10.75 1.75v2',
)
/**
 * The sheet behind is an open path that ends where the front one begins. Outlines hide nothing, so
 * a full second square would show through.
 */
export const copy = lines(
  'M6.75 5.75h5.5a1 1 0 0 1 1 1v5.5a1 1 0 0 1-1 1h-5.5a1 1 0 0 1-1-1v-5.5a1 1 0 0 1 1-1M3.75 10.25a1 1 0 0 1-1-1v-5.5a1 1 0 0 1 1-1h5.5a1 1 0 0 1 1 1',
)
export const cut = lines(
  'M4.5 9.75a1.75 1.75 0 1 0 0 3.5 1.75 1.75 0 1 0 0-3.5M11.5 9.75a1.75 1.75 0 1 0 0 3.5 1.75 1.75 0 1 0 0-3.5M5.5 10L11 2.5M10.5 10L5 2.5',
)
export const bin = lines(
  'M2.75 4.25h10.5M6 4V2.75h4V4M4.25 4.5l.5 7.85a1 1 0 0 0 1 .9h4.5a1 1 0 0 0 1-.9l.5-7.85',
)
export const pencil = lines(
  'M2.75 13.25l.5-3L10.5 3a1.4 1.4 0 0 1 2 0l.5.5a1.4 1.4 0 0 1 0 2l-7.25 7.25ZM9 4.5L11.5 7',
)
export const pencilOnLine = lines(
  'M2.75 10.25l.5-2.5 5.5-5.5a1.4 1.4 0 0 1 2 2l-5.5 5.5ZM2.75 13.25h10.5',
)
/**
 * The bucket is stroked, the drop beside it filled.
 */
export const bucket: Drawing = {
  grid: 16,
  parts: [
    line('M6.5 2.5l5.5 5.5-4.5 4.5a1 1 0 0 1-1.4 0L2.5 8.9a1 1 0 0 1 0-1.4L7 3M2.5 8.25h9.25'),
    'M13.5 9.5c1 1.5 1.5 2.2 1.5 3a1.5 1.5 0 0 1-3 0c0-.8.5-1.5 1.5-3Z',
  ],
}

/**
 * Shared by both folders, so that they keep the same shape.
 */
const folderOutline =
  'M2.75 3.25h3.5L8 5.25h5.25a1 1 0 0 1 1 1v6a1 1 0 0 1-1 1H2.75a1 1 0 0 1-1-1v-8a1 1 0 0 1 1-1Z'
export const folder = lines(folderOutline)
/**
 * A fill ends at the path itself, but a stroke reaches 0.75 beyond it. Both together give the
 * filled folder the same outer size as `folder`.
 */
export const folderFilled: Drawing = { grid: 16, parts: [folderOutline, line(folderOutline)] }
export const home = lines('M2 7.5l6-5 6 5M3.75 6.25v7h8.5v-7M8 10v3')
export const drive = lines(
  'M2.75 8.75l1.75-5h7l1.75 5M3.75 8.75h8.5a1 1 0 0 1 1 1v2.5a1 1 0 0 1-1 1h-8.5a1 1 0 0 1-1-1v-2.5a1 1 0 0 1 1-1M10.75 11v.01',
)
/** A nut: at this size the teeth of a wheel would run together. */
export const settings = lines(
  'M7.5 2.1a1 1 0 0 1 1 0l4.25 2.45a1 1 0 0 1 .5.87v5.16a1 1 0 0 1-.5.87L8.5 13.9a1 1 0 0 1-1 0l-4.25-2.45a1 1 0 0 1-.5-.87V5.42a1 1 0 0 1 .5-.87ZM8 6a2 2 0 1 0 0 4 2 2 0 1 0 0-4',
)

/**
 * Corners lie on whole units, so at 16 px the edges of the fills fall between pixels and stay
 * sharp. The other views below keep to this too.
 */
export const viewList: Drawing = {
  grid: 16,
  parts: ['M2 3h2v2H2ZM6 3h8v2H6ZM2 7h2v2H2ZM6 7h8v2H6ZM2 11h2v2H2ZM6 11h8v2H6Z'],
}
export const viewTile: Drawing = {
  grid: 16,
  parts: ['M2 3h4v4H2ZM8 3h6v1H8ZM8 5h4v1H8ZM2 9h4v4H2ZM8 9h6v1H8ZM8 11h4v1H8Z'],
}
export const viewThumbnail: Drawing = {
  grid: 16,
  parts: ['M2 2h5v5H2ZM9 2h5v5H9ZM2 9h5v5H2ZM9 9h5v5H9Z'],
}
export const overview: Drawing = {
  grid: 16,
  parts: ['M2 2h5v7H2ZM9 2h5v4H9ZM2 11h5v3H2ZM9 8h5v6H9Z'],
}

/**
 * On a grid of 24 this line is finer than in the small icons: shown at 16 px it is 1 px wide.
 */
export const emptyTray: Drawing = {
  grid: 24,
  parts: [
    {
      path: 'M6.5 5h11L21 13v5a1 1 0 0 1-1 1H4a1 1 0 0 1-1-1v-5ZM3 13h5l1.5 3h5l1.5-3h5',
      line: 1.5,
    },
  ],
}
export const storage: Drawing = {
  grid: 24,
  parts: [
    {
      path: 'M5 4h14a1 1 0 0 1 1 1v5a1 1 0 0 1-1 1H5a1 1 0 0 1-1-1V5a1 1 0 0 1 1-1M5 13h14a1 1 0 0 1 1 1v5a1 1 0 0 1-1 1H5a1 1 0 0 1-1-1v-5a1 1 0 0 1 1-1M8 7.5v.01M8 16.5v.01',
      line: 2,
    },
  ],
}

/** The chequered ground that stands for transparency */
export const transparency: Drawing = {
  grid: 16,
  parts: [
    { path: 'M0 0h16v16H0Z', color: '#fff' },
    {
      path: 'M0 0h4v4H0ZM8 0h4v4H8ZM4 4h4v4H4ZM12 4h4v4h-4ZM0 8h4v4H0ZM8 8h4v4H8ZM4 12h4v4H4ZM12 12h4v4h-4Z',
      color: '#d5dbe3',
    },
  ],
}
/**
 * The red stroke makes this a plain picture when painted, so the frame, which has no colour, takes
 * `--kit-text-soft`. The stroke comes last to lie over the frame.
 */
export const noColor: Drawing = {
  grid: 16,
  parts: [
    line('M3.75 2.75h8.5a1 1 0 0 1 1 1v8.5a1 1 0 0 1-1 1h-8.5a1 1 0 0 1-1-1v-8.5a1 1 0 0 1 1-1'),
    { path: 'M4.5 11.5l7-7', line: 1.5, color: 'var(--kit-danger)' },
  ],
}

/** Not the marks of the companies, which are theirs: cards that a colour tells apart. */
/* @__NO_SIDE_EFFECTS__ */
export function paymentCard(color: string): Drawing {
  // A new object at each call. `pictureOf` keeps its pictures by drawing object, so make a card
  // once and hold on to it rather than calling this while rendering. The stripe and the field are
  // three quarters white, so the card's colour tints them.
  return {
    grid: 24,
    parts: [
      {
        path: 'M4 5h16a2 2 0 0 1 2 2v10a2 2 0 0 1-2 2H4a2 2 0 0 1-2-2V7a2 2 0 0 1 2-2Z',
        color,
      },
      { path: 'M2 8h20v3H2ZM5 14h5v2H5Z', color: 'rgb(255 255 255 / 75%)' },
    ],
  }
}
