// What the converter writes and the engines read. Documents of older versions go through migration first.

export const documentVersion = 13
export const presentationVersion = 13
