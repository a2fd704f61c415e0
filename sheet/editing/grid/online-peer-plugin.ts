import { GridPlugin } from '../../grid/grid-plugin.ts'
import { SelectionArea } from '../../grid/selection/selection-area.ts'
import { toCellRange } from '../../model/cells/merged-cell.ts'
import type { Coord } from '../../range/coord.ts'
import { HighlightRange } from '../../range/highlight-range.ts'
import { type PeerTarget, PeerTargetMap, peerTargetKey } from './peer-targets.ts'
import './online-peer-plugin.css'

/** Somebody who works on the workbook, as the connection tells */
export interface PeerRecord {
  readonly clientId: string
  /** A CSS colour */
  readonly color: string
  /** `id` is the sheet's. Without a selection the record changes nothing. */
  readonly selection?: {
    readonly id: string
    readonly row?: number | null
    readonly col?: number | null
    /** The id of a drawing, where somebody has selected that instead of a cell */
    readonly img?: string | null
  } | null
}

interface Peer {
  /** The `clientId` of the peer's record */
  readonly clientID: string
  readonly selectionView: SelectionArea
  readonly color: string
  /** Place among the peers on the sheet. A tip for several of them has the colour of the last one. */
  weight: number
  selection: PeerTarget
}

/** A place where somebody is, with the tip that says who */
interface TargetView {
  readonly tooltipEl: HTMLElement
  readonly selection: PeerTarget
  /** By client, like `timeouts` */
  readonly peers: Map<string, Peer>
  /** Running while the tip shows that a peer has moved */
  readonly timeouts: Map<string, ReturnType<typeof setTimeout>>
  isHovered: boolean
}

/** ms for which a tip shows after its peer has moved */
const tipTime = 3000

/** Shows where others are in the workbook. */
export class OnlinePeerPlugin extends GridPlugin {
  static override readonly pluginName = 'orliOnlinePeer'

  readonly peers = new Map<string, Peer>()
  readonly targetViewMap = new PeerTargetMap<TargetView>()
  readonly hoveredTargets = new Set<string>()
  showTooltipOnMove = true
  /** The sheet that was shown before, whose tips still have to hide */
  previousSheetId: string | undefined

  override initHook(): void {
    const grid = this.hot
    grid.addHook('beforeRefreshSelections', () => this.#showSelections())
    grid.addHook('afterOnCellMouseOver', (_, event, cell) => this.#hover(event, cell))
    grid.addHook('afterRenderComplete', () => {
      const shown = new Set([grid.sheetId, this.previousSheetId])
      for (const sheetId of shown) this.#updateTips(sheetId)
      this.previousSheetId = grid.sheetId
    })
    const scaleAll = () => {
      for (const { tooltipEl } of this.targetViewMap.values()) this.#scale(tooltipEl)
    }
    grid.addHook('afterSetZoomLevel', scaleAll)
    grid.addHook('afterUpdateRtl', scaleAll)
  }

  update({ clientId, color, selection }: PeerRecord, showTip: boolean): void {
    if (!selection) return
    const { id: sheetId, row, col, img } = selection
    const target: PeerTarget = {
      sheetId,
      row: row ?? undefined,
      col: col ?? undefined,
      img: img ?? undefined,
    }
    const known = this.peers.get(clientId)
    if (known) this.#leave(known)
    const former = known?.selection.sheetId
    const peer = known ?? this.#createPeer(clientId, color, target)
    peer.selection = target
    this.#enter(peer, showTip)
    this.#renderFor(former, sheetId)
  }

  updatePeers(records: readonly PeerRecord[]): void {
    for (const record of records) this.update(record, true)
  }

  remove(clientId: string): void {
    const peer = this.peers.get(clientId)
    if (!peer) return
    this.#leave(peer)
    this.peers.delete(clientId)
    this.#renderFor(peer.selection.sheetId)
  }

  clear(): void {
    for (const peer of this.peers.values()) this.#leave(peer)
    this.peers.clear()
    this.hot.fastRender('delay')
  }

  /** Shows the tip as after a move of the peer: for a while, and only where `showTooltipOnMove` is set. */
  triggerTooltip(clientId: string): void {
    const peer = this.peers.get(clientId)
    if (!peer) return
    this.#enter(peer, true)
    this.#renderFor(peer.selection.sheetId)
  }

  /** Shows the tip until the mouse comes to the next cell. */
  showTooltipOnAvatarClick(clientId: string): void {
    const peer = this.peers.get(clientId)
    if (peer) this.#markHovered(peer.selection)
  }

  setShowTooltipOnMove(isShown: boolean): void {
    this.showTooltipOnMove = isShown
  }

  override destroy(): void {
    for (const peer of this.peers.values()) this.#leave(peer)
  }

  #createPeer(clientID: string, color: string, selection: PeerTarget): Peer {
    const look = { className: 'online-peer', borderStyle: `2px solid ${color}` }
    const peer = { clientID, selectionView: new SelectionArea(look), color, weight: 0, selection }
    this.peers.set(clientID, peer)
    return peer
  }

  #enter(peer: Peer, showTip: boolean): void {
    const key = peerTargetKey(peer.selection)
    const view = this.targetViewMap.get(key) ?? this.#createView(key, peer.selection)
    view.peers.set(peer.clientID, peer)
    if (!showTip || !this.showTooltipOnMove) return
    clearTimeout(view.timeouts.get(peer.clientID))
    const hide = () => {
      view.timeouts.delete(peer.clientID)
      this.#updateTip(view)
    }
    view.timeouts.set(peer.clientID, setTimeout(hide, tipTime))
  }

  #leave({ clientID, selection }: Peer): void {
    const key = peerTargetKey(selection)
    const view = this.targetViewMap.get(key)
    if (!view) return
    clearTimeout(view.timeouts.get(clientID))
    view.timeouts.delete(clientID)
    view.peers.delete(clientID)
    if (view.peers.size > 0) return
    view.tooltipEl.remove()
    this.targetViewMap.delete(key)
  }

  #createView(key: string, selection: PeerTarget): TargetView {
    const tooltipEl = document.createElement('div')
    tooltipEl.className = 'peerTips'
    tooltipEl.hidden = true
    this.#scale(tooltipEl)
    this.hot.rootElement.append(tooltipEl)
    const view = {
      tooltipEl,
      selection,
      peers: new Map(),
      timeouts: new Map(),
      isHovered: false,
    }
    this.targetViewMap.set(key, view)
    return view
  }

  #showSelections(): void {
    const grid = this.hot
    const shown = [...this.peers.values()].filter(
      ({ selection }) => selection.sheetId === grid.sheetId && selection.img === undefined,
    )
    for (const [place, peer] of shown.entries()) {
      peer.weight = place
      peer.selectionView.cellRange = this.#findFrame(peer.selection)
    }
    const areas = shown.map(({ selectionView }) => selectionView)
    grid.selections.onlinePeerSelections.splice(0, Infinity, ...areas)
  }

  /** Null for somebody who is on the sheet, but in none of its cells. */
  #findFrame({ row, col }: PeerTarget): HighlightRange | null {
    if (row === undefined || col === undefined) return null
    const { from, to } = toCellRange(this.hot.sheet, { row, col })
    return new HighlightRange(from.row, from.col, to.row, to.col)
  }

  #hover(event: MouseEvent, { row, col }: Coord): void {
    const grid = this.hot
    if (grid.isRangeSelecting() || grid.sheetId === undefined) return
    const hovered = [...this.hoveredTargets]
    this.hoveredTargets.clear()
    for (const key of hovered) {
      const view = this.targetViewMap.get(key)
      if (!view) continue
      view.isHovered = false
      this.#updateTip(view)
    }
    const sheetId = grid.sheetId
    const drawing = grid.getPlugin('orliDrawingController')?.getDrawingByEvent(event)
    const cell = toCellRange(grid.sheet, { row, col }).from
    this.#markHovered(drawing ? { sheetId, img: drawing.id } : { sheetId, ...cell })
  }

  #markHovered(target: PeerTarget): void {
    const key = peerTargetKey(target)
    const view = this.targetViewMap.get(key)
    if (!view) return
    view.isHovered = true
    this.hoveredTargets.add(key)
    this.#updateTip(view)
  }

  #updateTips(sheetId: string | undefined): void {
    if (sheetId === undefined) return
    for (const view of this.targetViewMap.getAllOfSheet(sheetId)) this.#updateTip(view)
  }

  #updateTip(view: TargetView): void {
    const { tooltipEl, selection, peers } = view
    const isDue = view.timeouts.size > 0 || view.isHovered
    const bound =
      isDue && selection.sheetId === this.hot.sheetId ? this.#findBound(selection) : null
    tooltipEl.hidden = !bound
    if (!bound) return
    tooltipEl.textContent = this.hot.getUIBridge().getPeerTooltip([...peers.keys()])
    const [first, ...others] = peers.values()
    const last = others.reduce((best, peer) => (peer.weight > best!.weight ? peer : best), first)
    tooltipEl.style.background = last?.color ?? ''
    const root = this.hot.rootElement.getBoundingClientRect()
    const isRtl = this.getView().isRtl()
    const side = isRtl ? window.innerWidth - root.right : root.left
    const height = tooltipEl.offsetHeight * this.hot.getZoomLevel()
    // The frame begins on the grid line before the cell.
    const start = bound.x - 1
    this.getView().setViewPosition(tooltipEl, root.top + bound.y - height, start + side)
  }

  /** What shows of the place, in the view */
  #findBound({ row, col, img }: PeerTarget) {
    if (img !== undefined) {
      const bound = this.hot.getPlugin('orliDrawingController')?.getDrawingViewBound(img)
      return bound ? { x: bound.left, y: bound.top } : null
    }
    if (row === undefined || col === undefined) return null
    const range = toCellRange(this.hot.sheet, { row, col })
    const bound = this.getView().getRangeViewBound(range, true)
    return bound.width > 0 && bound.height > 0 ? bound : null
  }

  #scale({ style }: HTMLElement): void {
    const zoom = this.hot.getZoomLevel()
    style.transform = zoom === 1 ? '' : `scale(${zoom})`
    style.transformOrigin = this.getView().isRtl() ? 'right top' : 'left top'
  }

  #renderFor(...sheetIds: readonly (string | undefined)[]): void {
    if (sheetIds.includes(this.hot.sheetId)) this.hot.fastRender('delay')
  }
}
