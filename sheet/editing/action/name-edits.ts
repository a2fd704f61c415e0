import { withoutEqualSign } from '../../shared/input-text.ts'
import { isUsableName } from '../../syntax/usable-name.ts'
import {
  createCreateDefineCommand,
  createModifyDefineCommand,
} from '../commands/workbook-commands.ts'
import type { EditContext } from './edit-context.ts'
import type { Records } from './records.ts'
import { demand } from './refusal.ts'

/** The formula may begin with "=", as in a cell. `scope` is the sheet that has the name; without one the workbook has it. */
export function buildName(
  _: EditContext,
  name: string,
  formula: string,
  scope?: string | null,
): Records {
  demand(isUsableName(name))
  return [createCreateDefineCommand(name, readFormula(formula), scope)]
}

/** A name that came with a file may stay as it is. */
export function buildChangedName(
  _: EditContext,
  name: string,
  change: { readonly name: string; readonly value: string },
  scope?: string | null,
): Records {
  demand(change.name === name || isUsableName(change.name))
  return [createModifyDefineCommand(name, { ...change, value: readFormula(change.value) }, scope)]
}

function readFormula(text: string): string {
  const formula = withoutEqualSign(text)
  demand(formula)
  return formula
}
