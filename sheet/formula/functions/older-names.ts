import type { FunctionFamily } from '../evaluate/formula-function.ts'

/** Adds further names for functions of the family, as PERCENTILE is one for PERCENTILE.INC. */
export function withOlderNames<Name extends string>(
  family: FunctionFamily & Readonly<Record<Name, unknown>>,
  names: Readonly<Record<string, Name>>,
): FunctionFamily {
  const older = Object.entries(names).map(([name, current]) => [name, family[current]] as const)
  return { ...family, ...Object.fromEntries(older) } as FunctionFamily
}
