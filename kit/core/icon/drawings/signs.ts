import type { Drawing } from '../drawing.ts'

const line = (...paths: readonly string[]): Drawing => ({
  grid: 16,
  parts: paths.map(path => ({ path, line: 1.5 })),
})

export const tick = line('M3.25 8.5l3.25 3.25 6.25-7')
export const close = line('M4 4l8 8M12 4l-8 8')
export const plus = line('M8 3.5v9M3.5 8h9')
export const minus = line('M3.5 8h9')
export const hamburger = line('M2.75 4.25h10.5M2.75 8h10.5M2.75 11.75h10.5')
export const more: Drawing = {
  grid: 16,
  parts: [
    'M3.5 6.75a1.25 1.25 0 1 0 0 2.5 1.25 1.25 0 0 0 0-2.5Z',
    'M8 6.75a1.25 1.25 0 1 0 0 2.5 1.25 1.25 0 0 0 0-2.5Z',
    'M12.5 6.75a1.25 1.25 0 1 0 0 2.5 1.25 1.25 0 0 0 0-2.5Z',
  ],
}
export const search = line(
  'M11.25 7a4.25 4.25 0 1 1-8.5 0 4.25 4.25 0 0 1 8.5 0Z',
  'M10.25 10.25L13.5 13.5',
)
export const clear: Drawing = {
  grid: 16,
  parts: [
    'M8 2a6 6 0 1 0 0 12A6 6 0 0 0 8 2Z',
    { path: 'M6 6l4 4M10 6l-4 4', line: 1.25, color: '#fff' },
  ],
}

const eyeOutline =
  'M1.5 8C3 5.2 5.3 3.75 8 3.75S13 5.2 14.5 8c-1.5 2.8-3.8 4.25-6.5 4.25S3 10.8 1.5 8Z'
const pupil = 'M10 8a2 2 0 1 1-4 0 2 2 0 0 1 4 0Z'

export const eye = line(eyeOutline, pupil)
/** The outline ends on either side of the stroke, which would blot it at small sizes. */
export const eyeSlash = line(
  'M3.9 4.9C2.95 5.65 2.15 6.7 1.5 8c1.5 2.8 3.8 4.25 6.5 4.25.95 0 1.85-.18 2.68-.54',
  'M6.1 3.98A6.9 6.9 0 0 1 8 3.75c2.7 0 5 1.45 6.5 4.25a9.4 9.4 0 0 1-1.5 2.1',
  'M2.75 2.75l10.5 10.5',
)
