import type { Node } from '#office/model/nodes/node.ts'
import { clearInheritFlag } from '#office/model/state/inherit-flag.ts'
import { STATE_NONE, STATE_REDRAW } from '#office/model/state/ranks.ts'
import { StateUpdater } from '#office/model/state/state-updater.ts'
import { emptyArray, emptyObject } from '#office/model/values/empty.ts'
import { stateOf } from '#office/schema/node-state.ts'
import { takePageSize } from '../state/page-size.ts'
import type { PresentationState } from '../state/presentation-state.ts'
import type { SlideUpdates } from '../state/register-updates.ts'
import { type ContrastColor, contrastColor } from './contrast-color.ts'
import { inheritValues } from './inherited-values.ts'

/** Covers the whole slide. */
interface BackgroundAttrs {
  /** six hexadecimal digits */
  readonly color?: string
  /** 0 to 1 */
  readonly opacity?: number
  /** of a picture, which is stretched */
  readonly file_id?: string
}

/** What is drawn, and what stands out from it. */
export interface BackgroundState extends BackgroundAttrs {
  /** px of the slide */
  readonly width: number
  readonly height: number
  readonly contrast_color: ContrastColor
}

const backgroundKeys = ['color', 'opacity', 'file_id'] as const

/** The state of a background. */
export const backgroundState = stateOf<BackgroundState>

export const background: SlideUpdates = {
  UPDATE_START: { set_page_size: takePageSize },
  SELF_START: {
    merge_background: mergeBackground,
    calculate_contrast_color: calculateContrastColor,
  },
}

/** Of layouts and slides, which inherit it. */
export const heirBackground: SlideUpdates = {
  UPDATE_START: { find_inherited_background: findInheritedBackground },
  UPDATE_END: { clear_inherited_background: clearInheritFlag },
}

/** Of masters and layouts, which others inherit it from. */
export const sourceBackground: SlideUpdates = {
  INHERITED_START: { find_inherit_background: markHeirs },
}

/** The outlines of empty holders have to stand out from it. */
export const slideBackground: SlideUpdates = {
  INHERITED_START: { find_inherit_holder: markHolders },
}

function findInheritedBackground(node: Node, state: PresentationState): number {
  const source = state.getInheritedSlide()?.[0]
  return inheritValues(node, source?.getBackgroundNode().state ?? emptyObject, backgroundKeys)
}

function mergeBackground(node: Node): number {
  const isOwn = Boolean(node.attrs.file_id || node.attrs.color)
  // The attributes that the last update saw
  const isCurrent = node.getState('cached_attrs') === node.attrs
  if (isCurrent && (isOwn || !node.getState('inherit'))) return STATE_NONE
  const drawn = drawnBackground(node)
  for (const key of backgroundKeys) node.setState(key, drawn[key])
  return STATE_REDRAW
}

/** An opacity without a colour or picture doesn't count. */
function drawnBackground(node: Node): BackgroundAttrs {
  const { color, opacity = 1, file_id }: BackgroundAttrs = node.attrs
  if (file_id) return { file_id, opacity }
  if (color) return { color, opacity }
  return {
    color: node.getState('inherited_color'),
    opacity: node.getState('inherited_opacity'),
    file_id: node.getState('inherited_file_id'),
  }
}

function calculateContrastColor(node: Node): void {
  const { color, opacity } = backgroundState(node)
  node.setState('contrast_color', contrastColor(color, opacity))
}

function markHeirs(node: Node, state: PresentationState): number {
  const slides = state.getInheritSlide() ?? emptyArray
  return StateUpdater.maybeInherited(
    node,
    slides.map(slide => slide.getBackgroundNode()),
  )
}

function markHolders(node: Node, state: PresentationState): number {
  return StateUpdater.maybeInherited(node, state.getSlideNode()?.getHolder() ?? emptyArray)
}
