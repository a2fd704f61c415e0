/** The attributes of links out of the page: what they lead to opens beside it, and can't reach it. */
export const newTab = { target: '_blank', rel: 'noreferrer noopener' } as const
