import type { MultiSelectionBase } from './multi-selection-base.ts'
import { MultiSlideSelection } from './multi-slide-selection.ts'

/** The slide that the user is at, where nothing on it can be selected. */
export class MultiSlideContentSelection extends MultiSlideSelection {
  get isMultiSlideContentSelection(): boolean {
    return true
  }

  override get supportMulti(): boolean {
    return false
  }

  override get copyable(): boolean {
    return false
  }

  override eqType(other: MultiSelectionBase): boolean {
    return other.is('Slide')
  }
}
