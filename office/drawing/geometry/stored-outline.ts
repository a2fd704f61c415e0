import type { GuideOperand } from './guides.ts'
import type { ArcOperands, OperandPoint, PathSpace } from './path-commands.ts'

/** How a path is filled: in the shape's colour ("norm"), in a darker or lighter one, or not at all. */
export type PathFill = 'norm' | 'none' | 'darken' | 'darkenLess' | 'lighten' | 'lightenLess'

/** An outline as a file or the preset table gives it: every coordinate is an operand. */
export interface GeometryDefinition {
  readonly adjustValueList?: readonly NamedFormula[] | null
  readonly shapeGuideList?: readonly NamedFormula[] | null
  readonly connectionList?:
    | readonly { readonly ang: GuideOperand; readonly pos: OperandPoint }[]
    | null
  readonly rect?: Readonly<Record<'l' | 't' | 'r' | 'b', GuideOperand>> | null
  readonly pathList?: readonly PathDefinition[] | null
}

export interface NamedFormula {
  readonly name: string
  readonly fmla: string
}

export interface PathDefinition extends Partial<PathSpace> {
  readonly stroke?: boolean | null
  readonly fill?: PathFill | null
  readonly paths: readonly CommandDefinition[]
}

export interface CommandDefinition {
  readonly action: string
  readonly point?: OperandPoint
  readonly points?: readonly OperandPoint[]
  readonly arcAttrs?: ArcOperands
}
