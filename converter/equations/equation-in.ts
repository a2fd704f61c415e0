import type { EquationJson, NodeJson } from '../document-json.ts'

/** What a node of the type "equation" says of itself. */
export const equationIn = ({ attrs }: NodeJson): EquationJson => attrs as unknown as EquationJson
