import { createPinia, setActivePinia } from 'pinia'

/** The one set of stores of the page. Active from the start, so that stores work outside components. */
export const pinia = createPinia()

setActivePinia(pinia)
