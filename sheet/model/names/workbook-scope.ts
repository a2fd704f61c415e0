/** The scope of names that belong to no sheet. */
export const workbookScope = 'global'
