import type { LinkedValueRecord } from './linked-value.ts'

/** The state of a linked workbook from which values were taken. */
export interface LinkState {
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
