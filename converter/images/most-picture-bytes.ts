/** A picture that unpacks to more isn't worth the time. */
export const mostPictureBytes = 64 * 1024 * 1024
