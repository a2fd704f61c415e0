import type { ItemConfig } from '../types/item-config.ts'
import type { ItemType } from '../types/item-type.ts'
import type { BaseItem } from './base-item.ts'
import type { ExternalResources } from './external-resources.ts'

/** What the shell needs of the class of an item. */
export interface ItemClass {
  new (config: ItemConfig): BaseItem
  /** the type whose view handler shows the items of this class */
  readonly type: ItemType
  getExternalResources?(): Promise<ExternalResources>
  /** Whether items of the class have a preview of such a file. */
  canPreview?(extension: string, size: number): boolean
  /** Has the worker start that reads such files. "" while no file is known. */
  prepare?(extension: string): void
}
