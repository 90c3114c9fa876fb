/** What the app and the school's service have to know alike: texts inside of other texts. */

/** Between the answers that somebody gives to one question of a form. A build can set another: `VITE_ANSWER_SEPARATOR`. */
export const usualAnswerSeparator = 'Q7MXK-4VRTB-N9ZHC-2WPLD-G6JYS'
