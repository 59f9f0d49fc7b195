/*
 * Turns a short name into the error that auth code answers with: a table pairs each name with an
 * HTTP status and a text, and one function builds a `Refusal` from the pair. The name travels
 * along as `error_code`, by which `signUp` tells a wrong password from other failures, so renaming
 * a key changes more than a label.
 */
import { Refusal } from '../http/exchange.ts'

/** Screens recognise several of these by their text, so the wording is part of the interface. */
const refusals = {
  bad_json: [400, 'Could not read the request body as JSON'],
  email_address_invalid: [400, 'Unable to validate email address: invalid format'],
  email_exists: [422, 'A user with this email address is already registered'],
  email_not_confirmed: [400, 'Email not confirmed'],
  email_not_sent: [424, 'Email could not be sent'],
  invalid_credentials: [400, 'Invalid login credentials'],
  letters_used_up: [429, 'No more letters to new addresses today'],
  no_authorization: [401, 'This endpoint requires a signed-in user'],
  not_admin: [403, 'User not allowed'],
  not_found: [404, 'There is nothing at this address'],
  otp_expired: [403, 'Token has expired or is invalid'],
  over_email_send_rate_limit: [429, 'Email rate limit exceeded'],
  over_request_rate_limit: [429, 'Request rate limit reached'],
  phone_exists: [422, 'A user with this phone number is already registered'],
  phone_provider_disabled: [422, 'Phone signups are disabled'],
  refresh_token_already_used: [400, 'Invalid Refresh Token: Already Used'],
  refresh_token_not_found: [400, 'Invalid Refresh Token: Refresh Token Not Found'],
  same_password: [422, 'New password should be different from the old password.'],
  session_not_found: [403, 'Session from session_id claim in JWT does not exist'],
  too_many_sign_ups: [429, 'Too many people are signing up'],
  user_already_exists: [422, 'User already registered'],
  user_not_found: [404, 'User not found'],
  validation_failed: [400, 'The request lacks a required value'],
  weak_password: [422, 'Password should be at least 6 characters.'],
} as const

/**
 * Returns the refusal and leaves throwing to the caller: `renew` hands one out of its transaction
 * and throws it only afterwards.
 */
export function refusal(name: keyof typeof refusals, more?: Record<string, unknown>): Refusal {
  const [status, msg] = refusals[name]
  // `more` comes last and so wins: `{ msg: 'Unknown grant type' }` replaces `msg`, while `message`
  // keeps the table's text.
  return new Refusal(status, { code: status, error_code: name, msg, message: msg, ...more })
}
