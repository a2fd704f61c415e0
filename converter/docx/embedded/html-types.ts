/** The attributes of an HTML element, by name. */
export type Attributes = Readonly<Record<string, string>>

/** What style sheets and an element itself say of its looks: values by the names of properties. */
export type Css = ReadonlyMap<string, string>
