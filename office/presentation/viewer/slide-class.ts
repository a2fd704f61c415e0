/** The class of slides on the page, which masters and layouts don't have. */
export const slideClass = 'orli-o-slide-slide'
