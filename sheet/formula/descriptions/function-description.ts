export type FunctionCategory =
  | 'date_and_time'
  | 'engineering'
  | 'financial'
  | 'information'
  | 'logical'
  | 'lookup_and_reference'
  | 'math_and_trigonometry'
  | 'statistical'
  | 'text_and_data'

export interface ArgumentDescription {
  readonly name: string
  readonly description: string
  /** Absent for those that a call must have. */
  readonly required?: false
}

/** A paragraph, a list, or a table whose first row has the headings */
export type DescriptionNote =
  string | readonly string[] | readonly (readonly [string, string | number])[]

/** What people read of a function while they write a formula */
export interface FunctionDescription {
  readonly description: string
  readonly arguments: readonly ArgumentDescription[]
  /** How many of the last arguments repeat together without end. */
  readonly variadic: 0 | 1 | 2
  readonly notes?: readonly DescriptionNote[]
  /** The first version of the product that has the function */
  readonly min_version?: string
  readonly category: FunctionCategory
  readonly example: readonly { readonly formula: string; readonly description: string }[]
}

/** By the names of functions, in capitals */
export type FunctionDescriptions = ReadonlyMap<string, FunctionDescription>

/** In English. They are loaded when somebody first asks for them. */
export async function loadFunctionDescriptions(): Promise<FunctionDescriptions> {
  return (await import('./all-descriptions.ts')).functionDescriptions
}
