/** What a person calls the changes that wait on his device. */
export const ACTIONS = ['действие', 'действия', 'действий'] as const
