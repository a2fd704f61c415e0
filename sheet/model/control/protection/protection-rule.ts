import type { Axis } from '../../../range/coord.ts'
import type { MoveSections } from '../../../range/move-sections.ts'
import type { PlacedRef } from '../../../syntax/references.ts'
import type { AccessList, RuleJson, RuleProps } from '../../workbook/access.ts'

/**
 * Says who may change what of a sheet. With an access list only its creator and those on the list may;
 * without one everybody may, but is asked first.
 */
export abstract class ProtectionRule {
  readonly id: string
  readonly creator: number
  sheetId: string
  description: string
  acl: AccessList | null

  constructor({ ruleId, sheetId, creator, description, acl }: RuleJson) {
    this.id = ruleId
    this.sheetId = sheetId
    this.creator = creator
    this.description = description ?? ''
    this.acl = readAccessList(acl)
  }

  abstract getType(): 'range' | 'worksheet'

  // Whether the rule leaves the cells alone. Who may change those that it protects is up to the access list.
  abstract isCoordsAllowed(row: number, col: number): boolean
  abstract isRangeAllowed(ref: PlacedRef): boolean
  abstract isInsertable(axis: Axis, index: number): boolean

  abstract initRange(range: RuleJson['range']): void
  abstract getRangeText(): RuleJson['range']
  /** `reference` is the line that the new ones are made like. */
  abstract onInsertRowCol(axis: Axis, index: number, amount: number, reference?: number): void
  /** False when nothing is left that the rule could protect. */
  abstract onRemoveRowCol(axis: Axis, index: number, amount: number): boolean
  abstract onMoveRowCol(axis: Axis, sections: MoveSections): void

  /** Whether the user may change the rule itself. Without a list everybody may. */
  isGrantable(uid: number, gids: readonly number[]): boolean {
    return !this.acl || this.validateACL(uid, gids)
  }

  /** Whether the list lets the user through. Without one only the creator passes. */
  validateACL(uid: number, gids: readonly number[]): boolean {
    if (uid === this.creator) return true
    if (!this.acl) return false
    return this.acl.uids.includes(uid) || this.acl.gids.some(gid => gids.includes(gid))
  }

  /** Takes over what is given. */
  update({ acl, description, range, sheetId }: Partial<RuleProps>): void {
    if (acl !== undefined) this.acl = readAccessList(acl)
    if (description !== undefined) this.description = description
    if (range !== undefined) this.initRange(range)
    if (sheetId !== undefined) this.sheetId = sheetId
  }

  getProps(): RuleProps {
    const { acl, description, sheetId } = this
    return { acl, description, range: this.getRangeText(), sheetId }
  }

  toJSON(): RuleJson {
    return { ruleId: this.id, type: this.getType(), creator: this.creator, ...this.getProps() }
  }
}

/** A list that came without its users or groups lets none of them through. */
function readAccessList(list: Partial<AccessList> | null | undefined): AccessList | null {
  return list ? { uids: list.uids ?? [], gids: list.gids ?? [] } : null
}
