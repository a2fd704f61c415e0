import type { Node } from '#office/model/nodes/node.ts'
import { STATE_NONE, STATE_REDRAW } from '#office/model/state/ranks.ts'
import type { PresentationState } from '../state/presentation-state.ts'
import { backgroundState } from './background.ts'

// An editor outlines placeholders that show nothing yet, in a colour that stands out from the slide.

const outlineClass = 'orli-o-slide-empty-place-holder-stroke'
const white = '#ffffff'
const opacityInWhite = 0.4
const opacityInBlack = 0.25

/** positions: both ends of the shape, of its text block and of one empty paragraph */
const emptySize = 6

/** Whether the placeholder has neither text nor an outline or fill. */
export function needsDefaultOutline(shape: Node): boolean {
  return shape.nodeSize <= emptySize && !shape.getState('stroke') && !shape.getState('fill')
}

export function setDefaultOutlineColor(shape: Node, state: PresentationState): number {
  const slide = state.getSlideNode()
  const contrast = slide && backgroundState(slide.getBackgroundNode()).contrast_color
  const color = `#${contrast ?? '000000'}`
  if (shape.getState('default_stroke') === color) return STATE_NONE
  shape.setState('default_stroke', color)
  shape.setState('default_stroke_opacity', color === white ? opacityInWhite : opacityInBlack)
  return needsDefaultOutline(shape) ? STATE_REDRAW : STATE_NONE
}

/** `shapeGroup` holds the paths of the placeholder's shape. */
export function drawDefaultOutline(shape: Node, shapeGroup: Element): void {
  shapeGroup.classList.add(outlineClass)
  setPathStyles(shapeGroup, {
    stroke: shape.getState('default_stroke', ''),
    'stroke-opacity': String(shape.getState('default_stroke_opacity', '')),
    'stroke-width': '1',
  })
}

export function eraseDefaultOutline(shapeGroup: Element): void {
  shapeGroup.classList.remove(outlineClass)
  setPathStyles(shapeGroup, { stroke: '', 'stroke-opacity': '', 'stroke-width': '' })
}

function setPathStyles(shapeGroup: Element, styles: Readonly<Record<string, string>>): void {
  for (const path of shapeGroup.querySelectorAll('path')) {
    for (const [name, value] of Object.entries(styles)) path.style.setProperty(name, value)
  }
}
