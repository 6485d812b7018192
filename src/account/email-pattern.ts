/** What passes for an e-mail address, once the blanks around it are gone. */
export const EMAIL_PATTERN = /^[^\s@]+@[^\s@]+\.[^\s@]+$/;
