import type { GridInstance } from '../../grid/grid-instance.ts'
import { toCellRange } from '../../model/cells/merged-cell.ts'
import type { PeerTarget } from './peer-targets.ts'

/** Somebody whom a tip names */
export interface TippedPeer {
  readonly clientID: string
  readonly color: string
  /** Place among the peers on the sheet. A tip for several of them has the colour of the last one. */
  readonly weight: number
}

/** ms for which a tip shows after its peer has moved */
const tipTime = 3000

/**
 * Says above a cell or drawing who else is there: for a while after somebody has come, and as long as the mouse is there.
 */
export class PeerTip {
  // Apps can read these, in the `targetViewMap` of the grid's plugin.

  readonly tooltipEl = document.createElement('div')
  readonly selection: PeerTarget
  /** By client, like `timeouts` */
  readonly peers = new Map<string, TippedPeer>()
  /** Running while the tip shows that a peer has moved */
  readonly timeouts = new Map<string, ReturnType<typeof setTimeout>>()
  /** The mouse is at the place. `update` shows that. */
  isHovered = false

  readonly #grid: GridInstance

  constructor(grid: GridInstance, selection: PeerTarget) {
    this.#grid = grid
    this.selection = selection
    this.tooltipEl.className = 'peerTips'
    this.tooltipEl.hidden = true
    this.scale()
    grid.rootElement.append(this.tooltipEl)
  }

  /** Nobody is there any more. */
  get isEmpty(): boolean {
    return this.peers.size === 0
  }

  add(peer: TippedPeer): void {
    this.peers.set(peer.clientID, peer)
  }

  /** Has the tip show for a while that somebody has moved. The next `update` begins with it. */
  announce(clientID: string): void {
    clearTimeout(this.timeouts.get(clientID))
    const end = () => {
      this.timeouts.delete(clientID)
      this.update()
    }
    this.timeouts.set(clientID, setTimeout(end, tipTime))
  }

  delete(clientID: string): void {
    clearTimeout(this.timeouts.get(clientID))
    this.timeouts.delete(clientID)
    this.peers.delete(clientID)
  }

  remove(): void {
    this.tooltipEl.remove()
  }

  /** Shows the tip where its place is now, or hides it. */
  update(): void {
    const grid = this.#grid
    const element = this.tooltipEl
    const isDue = this.timeouts.size > 0 || this.isHovered
    const bound = isDue && this.selection.sheetId === grid.sheetId ? this.#findBound() : null
    element.hidden = !bound
    if (!bound) return
    element.textContent = grid.getUIBridge().getPeerTooltip([...this.peers.keys()])
    const [first, ...others] = this.peers.values()
    const last = others.reduce((best, peer) => (peer.weight > best!.weight ? peer : best), first)
    element.style.background = last?.color ?? ''
    const root = grid.rootElement.getBoundingClientRect()
    const side = grid.view.isRtl() ? window.innerWidth - root.right : root.left
    const height = element.offsetHeight * grid.getZoomLevel()
    // The frame begins on the grid line before the cell.
    const start = bound.x - 1
    grid.view.setViewPosition(element, root.top + bound.y - height, start + side)
  }

  /** Follows the zoom of the grid, and the side on which its sheet begins. */
  scale(): void {
    const { style } = this.tooltipEl
    const zoom = this.#grid.getZoomLevel()
    style.transform = zoom === 1 ? '' : `scale(${zoom})`
    style.transformOrigin = this.#grid.view.isRtl() ? 'right top' : 'left top'
  }

  /** What shows of the place, in the view */
  #findBound(): { readonly x: number; readonly y: number } | null {
    const { row, col, img } = this.selection
    if (img !== undefined) {
      const bound = this.#grid.getPlugin('orliDrawingController')?.getDrawingViewBound(img)
      return bound ? { x: bound.left, y: bound.top } : null
    }
    if (row === undefined || col === undefined) return null
    const range = toCellRange(this.#grid.sheet, { row, col })
    const bound = this.#grid.view.getRangeViewBound(range, true)
    return bound.width > 0 && bound.height > 0 ? bound : null
  }
}
