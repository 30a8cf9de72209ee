// The few rows that mean more to the program than a value to show.

/** The row of a point's board and point address. */
export const BD_PT_TOKEN = '8|{Bd_Pt}'

export const SELECT_REMOTE_UI_TOKEN = '4|{Select_Remote_UI}'
