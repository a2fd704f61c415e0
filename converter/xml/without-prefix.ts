/**
 * The name of an element or attribute without its namespace. An unusual prefix is the namespace's address, with colons of its
 * own.
 */
export const withoutPrefix = (name: string): string => name.slice(name.lastIndexOf(':') + 1)
