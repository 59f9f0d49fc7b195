/** What stands at a field that was left empty. */
export const demand = (refusal: string) => (typed: string) => (typed.trim() ? null : refusal)

export const checkEmail = demand('Введите email')

const SHORTEST_PASSWORD = 6

export const checkNewPassword = (password: string) =>
  password.length < SHORTEST_PASSWORD ? `Пароль должен содержать минимум ${SHORTEST_PASSWORD} символов` : null
