const UUID = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i

/** Whether a text can be an id of the database, which refuses to look for anything else. */
export const isUuid = (text: string | null | undefined): text is string => UUID.test(text ?? '')
