/*
 * Numbers the parts of a pivot table that can be styled and gives a default look to some of them.
 * The defaults are keyed by those numbers and built from a few shared style records.
 */
import type { PivotStyle } from '../cell/pivot-cell-meta.ts'

/** The parts of a table that a table style can dress, by the numbers that files have for them. */
export const PivotStylePart = {
  WholeTable: 0,
  HeaderRow: 1,
  TotalRow: 2,
  FirstColumn: 3,
  LastColumn: 4,
  FirstRowStripe: 5,
  SecondRowStripe: 6,
  FirstColumnStripe: 7,
  SecondColumnStripe: 8,
  FirstHeaderCell: 9,
  LastHeaderCell: 10,
  FirstTotalCell: 11,
  LastTotalCell: 12,
  FirstSubtotalColumn: 13,
  SecondSubtotalColumn: 14,
  ThirdSubtotalColumn: 15,
  FirstSubtotalRow: 16,
  SecondSubtotalRow: 17,
  ThirdSubtotalRow: 18,
  BlankRow: 19,
  FirstColumnSubheading: 20,
  SecondColumnSubheading: 21,
  ThirdColumnSubheading: 22,
  FirstRowSubheading: 23,
  SecondRowSubheading: 24,
  ThirdRowSubheading: 25,
  PageFieldLabels: 26,
  PageFieldValues: 27,
} as const
/**
 * The union of the numbers 0 to 27, under the same name as the object, so one import serves as
 * value and type.
 */
export type PivotStylePart = (typeof PivotStylePart)[keyof typeof PivotStylePart]

/**
 * Any part may be absent, so a lookup can give undefined.
 */
export type PivotPartStyles = Readonly<Partial<Record<PivotStylePart, PivotStyle>>>

/**
 * One record for three parts below: a change here recolours page field labels, header row and
 * first header cell together.
 */
const header: PivotStyle = { fill: { bg: 'E3F3F6' } }
const label: PivotStyle = { fill: { bg: 'F2F2F2' } }
const subtotal: PivotStyle = { fill: { bg: 'DDDDDD' } }
const subheading: PivotStyle = { font: { color: 'FFFFFF' }, fill: { bg: '82B0BE' } }

/**
 * Stripes, blank rows and row subheadings are among the parts without an entry. The total row
 * repeats the subtotal grey in its own record, so changing `subtotal` leaves it as it is.
 */
export const DEFAULT_PIVOT_PART_STYLES: PivotPartStyles = {
  [PivotStylePart.PageFieldLabels]: header,
  [PivotStylePart.PageFieldValues]: label,
  [PivotStylePart.FirstColumn]: label,
  [PivotStylePart.HeaderRow]: header,
  [PivotStylePart.FirstHeaderCell]: header,
  [PivotStylePart.FirstSubtotalRow]: subtotal,
  [PivotStylePart.SecondSubtotalRow]: subtotal,
  [PivotStylePart.ThirdSubtotalRow]: subtotal,
  [PivotStylePart.FirstColumnSubheading]: subheading,
  [PivotStylePart.SecondColumnSubheading]: subheading,
  [PivotStylePart.ThirdColumnSubheading]: subheading,
  [PivotStylePart.TotalRow]: {
    font: { bold: true },
    fill: { bg: 'DDDDDD' },
    border: { b: ['#000000', null, null, null] },
  },
}
