import type { FunctionFamily } from '../evaluate/formula-function.ts'

/** Adds names that formulas may use for functions of the family. */
export function withOlderNames<Name extends string>(
  family: FunctionFamily & Readonly<Record<Name, unknown>>,
  names: Readonly<Record<string, Name>>,
): FunctionFamily {
  const older = Object.entries(names).map(([name, current]) => [name, family[current]] as const)
  return { ...family, ...Object.fromEntries(older) } as FunctionFamily
}
