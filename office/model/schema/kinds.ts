/**
 * What types of nodes and marks answer to in `is`: the flags and names that their classes declare, and the
 * names that schemas give them. The model's own stand here. Schemas add theirs:
 *
 *     declare module '#office/model/schema/kinds.ts' {
 *       interface Kinds { slides: 'Slide' | 'Layout' }
 *     }
 *
 * So the compiler finds names that nobody has. It can't take them from the classes: these are made by mixins that ask for
 * kinds themselves, and a type can't rest on itself.
 */
export interface Kinds {
  readonly model:
    | 'Block'
    | 'Code'
    | 'ContainerBlock'
    | 'Css'
    | 'EditableType'
    | 'Inline'
    | 'InlineFieldText'
    | 'InlineObject'
    | 'Leaf'
    | 'NonEditableType'
    | 'NonTextInline'
    | 'Paragraph'
    | 'RootType'
    | 'Textblock'
    | 'ToggleableCss'
    | 'Trackable'
    | 'TrackableInline'
    | 'Tracking'
}

type Kind = Kinds[keyof Kinds] | keyof KindTypes

export type KindName = Kind | `is${Kind}`

/**
 * Kinds whose types have members of their own, with the class that has them. After `node.is('Video')` the compiler knows
 * `node.type` as that class. They are declared like those of `Kinds`.
 */
// biome-ignore lint/suspicious/noEmptyInterface: its members are declared where the types are
export interface KindTypes {}

/** A node or mark that answers to the kind. */
export type OfKind<V, K extends KindName> = K extends keyof KindTypes
  ? V & { readonly type: KindTypes[K] }
  : V

/**
 * Kinds joined by "/", as `query` takes them. The compiler knows the last one: all pairs of kinds would be
 * more than it can hold.
 */
export type KindPath = KindName | `${string}/${KindName}`
