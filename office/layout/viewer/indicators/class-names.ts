export const indicatorClass = 'DocEngine-indicator'

/** Keeps an element out of what is printed. */
export const nonPrintableClass = 'DocEngine-non-printable'
