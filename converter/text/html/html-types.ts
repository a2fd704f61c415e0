/** The attributes of an HTML element, by name. */
export type Attributes = Readonly<Record<string, string>>

/** The value of an attribute that is one of a few words, which pages write in any case. */
export const wordIn = (attributes: Attributes, name: string): string | undefined =>
  attributes[name]?.trim().toLowerCase()

/** What style sheets and an element itself say of its looks: values by the names of properties. */
export type Css = ReadonlyMap<string, string>
