/**
 * The names that `is` of nodes and marks can be asked for: flags and names that the classes of their types declare,
 * and the names that schemas give these types. Those of the model stand here. Schemas add theirs:
 *
 *     declare module '#office/model/schema/kinds.ts' {
 *       interface Kinds { slides: 'Slide' | 'Layout' }
 *     }
 *
 * So the compiler refuses names that nothing answers to. It can't derive them from the classes: the mixins that make
 * these ask for kinds themselves, and a type can't refer to itself.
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
