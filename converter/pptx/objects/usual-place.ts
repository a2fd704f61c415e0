import type { Size } from '#common/size.ts'
import { uprightBox } from '../../drawing/box.ts'
import type { Box } from '../../drawing/figure.ts'
import { type Family, familyOf, type Placeholder } from '../pages/placeholders.ts'

/** In shares of the slide: left, top, width, height. */
type Share = readonly [number, number, number, number]

/** About where the layouts of new presentations have these frames */
const places: Readonly<Record<Family, Share>> = {
  title: [0.05, 0.04, 0.9, 0.17],
  body: [0.05, 0.23, 0.9, 0.66],
  date: [0.05, 0.925, 0.23, 0.055],
  footer: [0.34, 0.925, 0.32, 0.055],
  number: [0.72, 0.925, 0.23, 0.055],
}

/** The place of a placeholder for which neither the slide nor its layout or master names one. */
export function usualPlace(placeholder: Placeholder, { width, height }: Size): Box {
  const [left, top, across, down] = places[familyOf(placeholder)]
  return {
    ...uprightBox(across * width, down * height),
    left: left * width,
    top: top * height,
  }
}
