/** The user at work, as the host knows them. */
export interface UserInfo {
  readonly uid: number
  readonly gids: readonly number[]
  /** No access list holds them back. */
  readonly canOrganize: boolean
}

/** Users and groups by their numbers. */
export interface AccessList {
  readonly uids: readonly number[]
  readonly gids: readonly number[]
}

export interface RuleJson {
  readonly ruleId: string
  /** "range" or "worksheet"; rules of other types are ignored. */
  readonly type: string
  readonly sheetId: string
  /** The user's number */
  readonly creator: number
  /** One range, or for a whole sheet those that are left free. */
  readonly range: string | null | readonly string[]
  /** Who may make changes; without a list everybody, once they have confirmed it. */
  readonly acl: AccessList | null
  readonly description: string
}

/** What can change of a rule. */
export type RuleProps = Pick<RuleJson, 'acl' | 'description' | 'range' | 'sheetId'>
