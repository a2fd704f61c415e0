import { defineStore } from 'pinia'
import { computed, shallowRef } from 'vue'
import type { Size } from '#common/size.ts'
import type { FailureAdvice, FailureReason } from '../types/failure.ts'
import { useConfigStore } from './config.ts'
import { useInfoStore } from './info.ts'
import { useItemStore } from './item.ts'
import './pinia.ts'

/** Why there is no preview, and what the host advises. */
export interface Fallback {
  readonly failureReason: FailureReason
  readonly failureAdvice: FailureAdvice | null
}

/** px */
export const headerHeight = 60
/** px, for the floating bar and the gap below it */
export const barRoom = 60

/** The view's box and what covers the document. All measures in px. */
export const useViewStore = defineStore('view', () => {
  const config = useConfigStore()
  const visibility = shallowRef(false)
  const height = shallowRef(0)
  const width = shallowRef(0)
  const loading = shallowRef(false)
  /** The item is being drawn, and nothing is there yet: the sign of loading stays over its place. */
  const isBlank = shallowRef(false)
  const mask = shallowRef(false)
  const fallback = shallowRef<Fallback | null>(null)

  // The fitting box: documents are fitted and centred below the header, above the floating bar. Left and right stay 0,
  // as nothing stands at the sides of the view.
  const fitLeft = shallowRef(0)
  const fitRight = shallowRef(0)
  const fitBottom = shallowRef(barRoom)
  const fitTop = computed(() => (config.hideHeader ? 0 : headerHeight))
  const fitWidth = computed(() => Math.max(0, width.value - fitLeft.value - fitRight.value))
  const fitHeight = computed(() => Math.max(0, height.value - fitTop.value - fitBottom.value))
  const fitRect = computed(() => ({
    left: fitLeft.value,
    top: fitTop.value,
    width: fitWidth.value,
    height: fitHeight.value,
  }))
  const fitCenter = computed(() => ({
    x: fitLeft.value + fitWidth.value / 2,
    y: fitTop.value + fitHeight.value / 2,
  }))

  const showLoadingSpinner = (): void => {
    loading.value = true
  }
  const hideLoadingSpinner = (): void => {
    loading.value = false
  }
  const hideFallback = (): void => {
    fallback.value = null
  }

  return {
    visibility,
    height,
    width,
    loading,
    isBlank,
    mask,
    fallback,
    fitLeft,
    fitRight,
    fitBottom,
    fitTop,
    fitWidth,
    fitHeight,
    fitRect,
    fitCenter,
    /** where paged content begins */
    topInterval: computed(() => fitTop.value + config.extraTop),
    show(): void {
      visibility.value = true
    },
    hide(): void {
      visibility.value = false
    },
    updateSize(size: Size): void {
      height.value = size.height
      width.value = size.width
    },
    showLoadingSpinner,
    hideLoadingSpinner,
    maskView(): void {
      mask.value = true
    },
    unmaskView(): void {
      mask.value = false
    },
    showFallback(failureReason: FailureReason, failureAdvice: FailureAdvice | null): void {
      fallback.value = { failureReason, failureAdvice }
    },
    hideFallback,
    /** Takes away everything that belongs to the shown item, but for `isBlank`: whoever draws the item sets that. */
    cleanView(): void {
      useInfoStore().updateInfo()
      useItemStore().clearItem()
      hideFallback()
      hideLoadingSpinner()
    },
  }
})
