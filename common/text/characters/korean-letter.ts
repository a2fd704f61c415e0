/** A syllable, as nearly all Korean texts consist of. */
export const koreanLetter = /[\uac00-\ud7a3]/
