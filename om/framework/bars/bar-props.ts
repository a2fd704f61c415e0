import { i18nText } from '#om/strings/lookup.ts'
import type { ZoomableComponent } from '../components/zoomable-component.ts'
import { HandToolStatus, useHandToolStore } from '../stores/hand-tool.ts'
import type { TypeStores } from '../stores/type-stores.ts'

/*
 * The properties and listeners of the floating bars, read from the stores. Asked for while a bar
 * renders, so that the bar follows the stores.
 */

/** A zoomable store, or anything else that zooms. */
export interface ZoomObject {
  readonly isZoomOutable: boolean
  readonly isZoomInable: boolean
  readonly isZoomRatioDefault: boolean
  readonly displayText?: string
  readonly displayTooltip?: string
  zoomOut(): void
  zoomReset(): void
  zoomIn(): void
}

export function zoomProps(zoom: ZoomObject) {
  return {
    enableZoomOut: zoom.isZoomOutable,
    enableZoomIn: zoom.isZoomInable,
    enableDisplayButton: !zoom.isZoomRatioDefault,
    displayText: zoom.displayText,
    displayTooltip: zoom.displayTooltip,
    onZoomout: () => zoom.zoomOut(),
    onZoomreset: () => zoom.zoomReset(),
    onZoomin: () => zoom.zoomIn(),
  }
}

export function handToolProps() {
  const handTool = useHandToolStore()
  return {
    handType: handTool.status,
    onCursor: () => handTool.setHandToolStatus(HandToolStatus.CURSOR),
    onHand: () => handTool.setHandToolStatus(HandToolStatus.HAND),
  }
}

/** Zooms through the type's component, which moves its content along. */
function componentZoomProps(stores: TypeStores<ZoomableComponent>) {
  const zoom = stores.useZoomableStore()
  const { component } = stores.useComponentStore()
  return {
    enableZoomOut: zoom.isZoomOutable,
    enableZoomIn: zoom.isZoomInable,
    enableDisplayButton: component?.isZoomResetable() ?? false,
    onZoomout: () => component?.zoomOut(),
    onZoomreset: () => component?.zoomDisplay(),
    onZoomin: () => component?.zoomIn(),
  }
}

export function paperBarProps(stores: TypeStores<ZoomableComponent>) {
  return { ...componentZoomProps(stores), ...handToolProps() }
}

/** On paged types the display button always acts: it fits the page to the view. */
export function usePaperFloat(stores: TypeStores<ZoomableComponent>) {
  const { currentPage, totalPage, displayFit } = stores.usePageStore()
  const textKey = displayFit ? 'fit_ratio' : 'reset_ratio'
  return {
    ...paperBarProps(stores),
    currentPage,
    totalPage,
    displayText: i18nText('toolbar', textKey),
    displayTooltip: i18nText('toolbar_tip', textKey),
    enableDisplayButton: true,
  }
}
