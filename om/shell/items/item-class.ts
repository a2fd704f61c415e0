import type { ItemConfig } from '../types/item-config.ts'
import type { BaseItem } from './base-item.ts'
import type { ResourceUser } from './external-resources.ts'

/** What the shell needs of the class of an item. */
export interface ItemClass extends ResourceUser {
  new (config: ItemConfig): BaseItem
  /** Whether items of the class have a preview of such a file. */
  canPreview?(extension: string, size: number): boolean
  /** Starts the worker that reads such files. "" while no file is known. */
  prepare?(extension: string): void
  /** Ends that worker if it has read no file yet: the file that was opened is of another kind. */
  release?(): void
}
