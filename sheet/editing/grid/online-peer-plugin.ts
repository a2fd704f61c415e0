/*
 * Draws frames around the cells that other people have selected, and tips at the places where they
 * are. Each record moves its peer out of the tip of the old place and into that of the new one, so
 * people at the same place share a tip, and a tip goes when its last peer leaves. Frames are
 * rebuilt before the grid refreshes its selections, and tips are updated after a render. Hovering
 * and clicks on an avatar keep tips open through a shared set of keys.
 */
import { GridPlugin } from '../../grid/grid-plugin.ts'
import { SelectionArea } from '../../grid/selection/selection-area.ts'
import { toCellRange } from '../../model/cells/merged-cell.ts'
import type { Coord } from '../../range/coord.ts'
import { HighlightRange } from '../../range/highlight-range.ts'
import { type PeerTarget, PeerTargetMap, peerTargetKey } from './peer-targets.ts'
import { PeerTip, type TippedPeer } from './peer-tip.ts'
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

interface Peer extends TippedPeer {
  /** The `clientId` of the peer's record */
  readonly clientID: string
  readonly selectionView: SelectionArea
  weight: number
  selection: PeerTarget
}

/** Shows where others are in the workbook. */
export class OnlinePeerPlugin extends GridPlugin {
  static override readonly pluginName = 'orliOnlinePeer'

  readonly peers = new Map<string, Peer>()
  readonly targetViewMap = new PeerTargetMap<PeerTip>()
  /**
   * Keys of the places whose tips are held open. A key may outlive its tip, so a lookup can come
   * back empty.
   */
  readonly hoveredTargets = new Set<string>()
  showTooltipOnMove = true
  /** The sheet that was shown before, whose tips still have to hide */
  previousSheetId: string | undefined

  override initHook(): void {
    const grid = this.hot
    grid.addHook('beforeRefreshSelections', () => this.#showSelections())
    grid.addHook('afterOnCellMouseOver', (_, event, cell) => this.#hover(event, cell))
    grid.addHook('afterRenderComplete', () => {
      // After a change of sheet the tips of both sheets are updated, so those of the former one
      // can hide. The set keeps a sheet that is still shown from being updated twice.
      const shown = new Set([grid.sheetId, this.previousSheetId])
      for (const sheetId of shown) this.#updateTips(sheetId)
      this.previousSheetId = grid.sheetId
    })
    const scaleAll = () => {
      for (const tip of this.targetViewMap.values()) tip.scale()
    }
    grid.addHook('afterSetZoomLevel', scaleAll)
    grid.addHook('afterUpdateRtl', scaleAll)
  }

  update({ clientId, color, selection }: PeerRecord, showTip: boolean): void {
    if (!selection) return
    const { id: sheetId, row, col, img } = selection
    // Null becomes undefined, as later checks compare with undefined only. Row 0 and column 0 are
    // kept.
    const target: PeerTarget = {
      sheetId,
      row: row ?? undefined,
      col: col ?? undefined,
      img: img ?? undefined,
    }
    const known = this.peers.get(clientId)
    // Must come before the new selection is stored, since the tip to leave is found by the old
    // one.
    if (known) this.#leave(known)
    const former = known?.selection.sheetId
    // A peer that is already known keeps its first colour and its place in the order; the record's
    // colour counts only for a new one.
    const peer = known ?? this.#createPeer(clientId, color, target)
    peer.selection = target
    this.#enter(peer, showTip)
    // Either sheet may be the one on show: the frame has to vanish from the former or appear on
    // the new one.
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
    // Only a place that has a tip can be marked, and the mark lasts until #hover clears the set.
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
    const tip = this.#ensureTip(peer.selection)
    tip.add(peer)
    if (showTip && this.showTooltipOnMove) tip.announce(peer.clientID)
  }

  /**
   * Takes the peer out of the tip of its current place. The tip's key is built from the selection,
   * for example "s1,2,0," for row 2, column 0 of sheet s1, so the selection must still be the one
   * it entered with.
   */
  #leave({ clientID, selection }: Peer): void {
    const key = peerTargetKey(selection)
    const tip = this.targetViewMap.get(key)
    tip?.delete(clientID)
    // Also stops here when there is no tip for the place.
    if (!tip?.isEmpty) return
    tip.remove()
    this.targetViewMap.delete(key)
  }

  #ensureTip(target: PeerTarget): PeerTip {
    const key = peerTargetKey(target)
    const known = this.targetViewMap.get(key)
    if (known) return known
    const tip = new PeerTip(this.hot, target)
    this.targetViewMap.set(key, tip)
    return tip
  }

  #showSelections(): void {
    const grid = this.hot
    // Peers on another sheet, and those who have selected a drawing, get no frame.
    const shown = [...this.peers.values()].filter(
      ({ selection }) => selection.sheetId === grid.sheetId && selection.img === undefined,
    )
    for (const [place, peer] of shown.entries()) {
      peer.weight = place
      peer.selectionView.cellRange = this.#findFrame(peer.selection)
    }
    const areas = shown.map(({ selectionView }) => selectionView)
    // Replaces the contents but keeps the array, so whoever holds it sees the new areas. Peers who
    // left or changed sheet drop out this way.
    grid.selections.onlinePeerSelections.splice(0, Infinity, ...areas)
  }

  /** Null for somebody who is on the sheet, but in none of its cells. */
  #findFrame({ row, col }: PeerTarget): HighlightRange | null {
    if (row === undefined || col === undefined) return null
    // A cell inside a merged one gets a frame around the whole merged range.
    const { from, to } = toCellRange(this.hot.sheet, { row, col })
    return new HighlightRange(from.row, from.col, to.row, to.col)
  }

  #hover(event: MouseEvent, { row, col }: Coord): void {
    const grid = this.hot
    // While a range is being selected the tips stay as they are.
    if (grid.isRangeSelecting() || grid.sheetId === undefined) return
    const hovered = [...this.hoveredTargets]
    // Emptied before the new place is marked; a place that is still under the mouse is added again
    // at the end.
    this.hoveredTargets.clear()
    for (const key of hovered) {
      const tip = this.targetViewMap.get(key)
      if (!tip) continue
      tip.isHovered = false
      tip.update()
    }
    const sheetId = grid.sheetId
    const drawing = grid.getPlugin('orliDrawingController')?.getDrawingByEvent(event)
    // Every cell of a merged range is looked up by the range's first cell.
    const cell = toCellRange(grid.sheet, { row, col }).from
    // A drawing under the mouse goes before the cell beneath it.
    this.#markHovered(drawing ? { sheetId, img: drawing.id } : { sheetId, ...cell })
  }

  #markHovered(target: PeerTarget): void {
    const key = peerTargetKey(target)
    const tip = this.targetViewMap.get(key)
    if (!tip) return
    tip.isHovered = true
    this.hoveredTargets.add(key)
    tip.update()
  }

  #updateTips(sheetId: string | undefined): void {
    if (sheetId === undefined) return
    for (const tip of this.targetViewMap.getAllOfSheet(sheetId)) tip.update()
  }

  #renderFor(...sheetIds: readonly (string | undefined)[]): void {
    // A peer who moves about on sheets that aren't shown causes no render.
    if (sheetIds.includes(this.hot.sheetId)) this.hot.fastRender('delay')
  }
}
