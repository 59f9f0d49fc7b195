/** What the e-mail forms say where the sites say it in words of their own. */
export const ACCOUNT_TEXTS = {
  name: 'Никнейм',
  namePlaceholder: 'Ваш никнейм',
  mustConfirm: (email: string): [title: string, text?: string] => [
    'Подтвердите email',
    `Письмо отправлено на ${email}`,
  ],
  isTaken: 'Этот email уже зарегистрирован. Войдите или сбросьте пароль.',
  forgotten: 'Введите email — мы отправим ссылку для сброса пароля.',
  isSent: 'Письмо отправлено',
  followLink: (email: string) => `Проверьте ${email} и перейдите по ссылке.`,
  failed: {
    login: 'Произошла ошибка при входе',
    register: 'Произошла ошибка при регистрации',
    forgot: 'Ошибка отправки письма',
  },
}
