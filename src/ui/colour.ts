/** A stored colour as styles may take it: anything else that was typed could load a picture from elsewhere. */
export const isColour = (text: string | null | undefined): text is string =>
  /^#[0-9a-f]{6}$/i.test(text ?? '')
