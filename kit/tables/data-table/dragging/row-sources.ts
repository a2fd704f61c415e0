import type { DragDropManager } from '../../drag/drag-drop-manager.ts'
import { DragDropTarget, type DragSourceOptions } from '../../drag/drag-drop-target.ts'
import { DragZone } from '../../drag/drag-zone.ts'

const componentName = 'DataTable'

/** What the app's manager knows of a table: which rows can be dragged, and the area where rows can land. */
export class RowSources {
  /** By the elements of the rows: most stay when others come into view. */
  readonly #sources = new Map<HTMLElement, { source: DragDropTarget; remove: () => void }>()
  #zone: DragZone | undefined
  #removeZone: (() => void) | undefined

  isOwnZone(zone: DragZone | undefined): boolean {
    return zone !== undefined && zone === this.#zone
  }

  /** `table` holds the rows, which come with their indexes. Those that were known before and are no more can't be dragged. */
  follow(
    manager: DragDropManager,
    table: HTMLElement,
    rows: ReadonlyMap<HTMLElement, number>,
    options: DragSourceOptions,
  ): void {
    if (this.#zone?.el !== table) {
      this.clear()
      this.#zone = new DragZone(table, { draggingId: options.draggingId }, { componentName })
      this.#removeZone = manager.registerDragZone(this.#zone)
    }
    for (const [element, index] of rows) {
      const payload = { index, componentName }
      const known = this.#sources.get(element)
      if (known) {
        known.source.payload = payload
        continue
      }
      const source = new DragDropTarget(element, options, payload)
      source.registerDragZone(this.#zone!)
      this.#sources.set(element, { source, remove: manager.registerDragTarget(source) })
    }
    for (const [element, { remove }] of this.#sources) {
      if (rows.has(element)) continue
      remove()
      this.#sources.delete(element)
    }
  }

  clear(): void {
    for (const { remove } of this.#sources.values()) remove()
    this.#sources.clear()
    this.#removeZone?.()
    this.#removeZone = undefined
    this.#zone = undefined
  }
}
