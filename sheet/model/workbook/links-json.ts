/** A value of a linked workbook as it is saved. Of several cells it is a list of rows. */
export type LinkedValueJson =
  number | string | boolean | null | { readonly error: string } | readonly LinkedValueJson[]

export interface LinkedValueRecord {
  readonly value: LinkedValueJson
  /** The format code of the cells. */
  readonly fc?: string | undefined
}

/** The state of a linked workbook from which values were taken. All is the host's, and is only kept and compared. */
export interface LinkState {
  /** With `rev`, which state it is */
  readonly identifier: string
  readonly rev: number
  readonly title: string
  readonly updateTime: number
}

export interface LinkJson extends Partial<LinkState> {
  readonly entry?: readonly (readonly [range: string, record: LinkedValueRecord])[]
}

export interface ExternalLinksJson {
  readonly entry: readonly (readonly [linkId: string, link: LinkJson])[]
}
