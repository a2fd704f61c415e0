/*
 * Splits two versions at dots and dashes and lets the first unequal pair of numbers decide.
 */
import { tryParseInt } from '#kit/core/try-parse-int.ts'

export type VersionComparison = '>' | '>=' | '<' | '<=' | '='

/** Compares versions such as "7.2.1-64570" part by part; what is missing or no number counts as 0. */
export function comparePackageVersion(op: VersionComparison, a: string, b: string): boolean {
  const order = compareParts(a.split(/[-.]/), b.split(/[-.]/))
  if (order > 0) return op === '>' || op === '>='
  if (order < 0) return op === '<' || op === '<='
  // All parts are equal here, so "=", ">=" and "<=" hold.
  return op !== '>' && op !== '<'
}

function compareParts(a: readonly string[], b: readonly string[]): number {
  // Runs to the longer length, so "7.2" against "7.2.0-1" is decided by 0 and 1.
  for (let i = 0; i < Math.max(a.length, b.length); i++) {
    const difference = numberOf(a[i]) - numberOf(b[i])
    if (difference !== 0) return difference
  }
  return 0
}

function numberOf(part = '0'): number {
  return tryParseInt(part) || 0
}
