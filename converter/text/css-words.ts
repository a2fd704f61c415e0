/** What a value such as "1px solid rgb(0, 0, 0)" consists of: colours may have spaces in them. */
export const cssWords = (text = ''): readonly string[] => text.match(/[^\s(]+(?:\([^)]*\))?/g) ?? []
